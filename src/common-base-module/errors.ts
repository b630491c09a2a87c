/** A failure that a stream emits as a value, since an error would end the stream. */
export class KIVError extends Error {
  override readonly name = "KIVError";

  constructor(readonly detailError: unknown) {
    super(detailError instanceof Error ? detailError.message : "");
  }

  override toString(): string {
    return String(this.detailError);
  }
}

/** The device could not be signed in, so the request was never sent. */
export class KIVDeviceLoginError extends Error {
  override readonly name = "KIVDeviceLoginError";

  constructor(
    readonly detailError: unknown,
    readonly url: string,
    readonly method: string,
  ) {
    super("社备案注册失败");
  }
}
