/** Functions to close and restart the client; `main.tsx` sets them. */
export const page = {
  async exit() {},
  async restart() {},
  firstFrameReady() {},
};
