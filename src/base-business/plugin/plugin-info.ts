/** How paths inside the host's package begin. Ordinary file paths never do. */
export const kAssertSchema = "asset://";

const GRAY = 1;

/** A build of a plugin on this device, from its manifest. */
export class InstalledPluginInfo {
  name?: string;
  version?: string;
  /** the host versions that can run it, both included */
  hostMinVersion?: string;
  hostMaxVersion?: string;
  description?: string;
  rootDir?: string;
  /** when it was built */
  timestamp?: string;
  repoTag?: string;
  /** for whom the build was released when it was installed: 0 everybody, 1 a gray release, 2 a pre-release */
  grayFlag?: number;
  region?: string;
  haveReload?: boolean;

  isGray(): boolean {
    return this.grayFlag === GRAY;
  }

  /** whether it came with the host's package */
  get isLocalPlugin(): boolean {
    return !!this.rootDir?.startsWith(kAssertSchema);
  }
}

/** A build that the service offers. */
export class PluginUpgradeInfo {
  name?: string;
  version?: string;
  /** address of the zip package */
  url?: string;
  md5?: string;
  hostMinVersion?: string;
  hostMaxVersion?: string;
  forceUpdate?: number;
  description?: string;
  grayFlag?: number;
  region?: string;

  isGray(): boolean {
    return this.grayFlag === GRAY;
  }
}
