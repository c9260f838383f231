#pragma once

// A purchase through the platform's own store, which sells everything and takes no money. On mobile builds the client
// begins it, on a Steam build the console's "steam purchase".
void purchase_on_platform();
