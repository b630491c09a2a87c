// Increases the time that `vi.waitFor` waits, because modules that are loaded late can take more than a second on a
// busy machine. There is no setting for it as there is for `expect.poll`.
import { vi } from "vitest";

const timeout = 30_000;
const { waitFor } = vi;

vi.waitFor = (callback, options) => waitFor(callback, typeof options === "number" ? options : { timeout, ...options });
