import { KIVApiNetwork } from "@/net/kiv-api-network";

/** Short-lived credentials for storing files. */
export class OssToken {
  accessKeySecret?: string;
  accessKeyId?: string;
  expiration?: string;
  securityToken?: string;
  bucket?: string;
  endpoint?: string;
}

/** Like `OssToken`, and also tells where to store files and from which address to read them. */
export class OssProxyRes {
  /** how the addresses of stored files begin */
  kivBaseUrlPrefix?: string;
  accessKeyId?: string;
  accessKeySecret?: string;
  bucket?: string;
  endpoint?: string;
  expiration?: string;
  fileDir?: string;
  internalEndpoint?: string;
  /** 1: files can only be read by signed addresses */
  isPrivateBucket?: number;
  region?: string;
  securityToken?: string;
}

export class SignFile {
  url?: string;
}

export class OssTokenAgent {
  static getOssToken(): Promise<OssToken> {
    return KIVApiNetwork.get("interfaces/oss/getosstoken", { clazz: OssToken });
  }

  /** `fileDir` is the folder to store in; by default the clinic's own. */
  static getOssProxyToken(body: { fileDir?: string }): Promise<OssProxyRes> {
    return KIVApiNetwork.post("interfaces/oss-proxy/sts-token", { body, clazz: OssProxyRes });
  }
}

export class OssSignAgent {
  /** Answers an address under which a private file can be read for a while. */
  static getFileSignUrl(fileUrl: string): Promise<SignFile> {
    return KIVApiNetwork.get("interfaces/oss-proxy/sign-file-url", { queryParameters: { fileUrl }, clazz: SignFile });
  }
}
