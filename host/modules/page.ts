/** What the host's page does with the whole client; `main.tsx` fills it in. */
export const page = {
  async exit() {},
  async restart() {},
  firstFrameReady() {},
};
