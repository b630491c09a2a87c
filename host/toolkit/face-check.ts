import type * as face from "./face";
import type * as toolkit from "./index";

// The client is compiled against the face alone. Nothing runs here: the type check fails where the toolkit differs.
declare const built: typeof toolkit;
built satisfies typeof face;
