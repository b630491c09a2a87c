import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A short-lived permission to store files. */
export class OssToken {
  accessKeySecret?: string;
  accessKeyId?: string;
  expiration?: string;
  securityToken?: string;
  bucket?: string;
  endpoint?: string;
}

/** The same, with the place to store under and the address to read from. */
export class OssProxyRes {
  /** the addresses of stored files begin with it */
  kivBaseUrlPrefix?: string;
  accessKeyId?: string;
  accessKeySecret?: string;
  bucket?: string;
  endpoint?: string;
  expiration?: string;
  fileDir?: string;
  internalEndpoint?: string;
  /** files are read by signed addresses only */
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

  /** `fileDir`: the folder to store in, without it the clinic's own. */
  static getOssProxyToken(body: { fileDir?: string }): Promise<OssProxyRes> {
    return KIVApiNetwork.post("interfaces/oss-proxy/sts-token", { body, clazz: OssProxyRes });
  }
}

export class OssSignAgent {
  /** An address under which a private file can be read for a while. */
  static getFileSignUrl(fileUrl: string): Promise<SignFile> {
    return KIVApiNetwork.get("interfaces/oss-proxy/sign-file-url", { queryParameters: { fileUrl }, clazz: SignFile });
  }
}
