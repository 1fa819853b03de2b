#pragma once

typedef struct _TTF_Font TTF_Font;

namespace zk {

// The client's font, which covers Chinese, set to a size and style; it stays so until the next call. Nothing when the
// machine has none. The environment variable ZELK_FONT names another file.
TTF_Font* openFont(int pixels, int outline, bool bold, bool slant);

} // namespace zk
