/** A newer version of the host application. */
export class UpgradeInfo {
  static readonly NOT_FORCED_UPDATE = 0;
  static readonly FORCED_UPDATE = 1;

  version?: string;
  androidUrl?: string;
  androidMd5?: string;
  /** the application's page in the store */
  iosUrl?: string;
  forceUpdate?: number;
  description?: string;
}
