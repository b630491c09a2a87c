/*
 * Stands in for an object store under the service's own origin. One area issues upload credentials
 * and signed addresses, the other takes and serves the files. Both work on the same Storage store,
 * so a token issued by the first is what the second checks at an upload. Paths in the store begin
 * with the bucket, followed by the uploads folder and the clinic's id.
 */
import { bodyLimit } from "hono/body-limit";
import { area, body, found, noPage, ok, requiredText, type ServiceContext, ServiceError } from "../../http";
import { Storage } from "../../world/clinic/storage";
import type { World } from "../../world/world";

/**
 * The pattern in pathOf spells out this path again, so the two have to change together.
 */
const root = "/api/storage";
const largestFile = 30 * 1024 * 1024;
const uploads = "clinic-usage";

/** Credentials for uploads, and signed addresses. */
export function storage(world: World) {
  const store = world.store(Storage);
  /** A credential for uploads into a folder of the employee's clinic. */
  const credential = (c: ServiceContext, folder = c.var.session.clinic.clinicId) => {
    // The whole first part of the folder must be the clinic's id: for clinic-a, "clinic-a/im"
    // passes and "clinic-ab/im" doesn't.
    if (folder.split("/")[0] !== c.var.session.clinic.clinicId) throw new ServiceError(403, "只能上传到本诊所的目录");
    return {
      ...store.issueCredential(`${uploads}/${folder}`),
      bucket: store.bucket,
      endpoint: new URL(c.req.url).origin + root,
    };
  };

  return area()
    .get("/interfaces/oss/getosstoken", (c) => ok(c, credential(c)))
    .post("/interfaces/oss-proxy/sts-token", async (c) => {
      const { fileDir = c.var.session.clinic.clinicId } = await body(c);
      // Checked and issued before the answer is put together, so a foreign folder gets no token.
      const issued = credential(c, String(fileDir));
      return ok(c, {
        ...issued,
        kivBaseUrlPrefix: `${issued.endpoint}/${issued.bucket}`,
        fileDir: `${uploads}/${fileDir}`,
        internalEndpoint: issued.endpoint,
        isPrivateBucket: 0,
        region: "local",
      });
    })
    .get("/interfaces/oss-proxy/sign-file-url", (c) => {
      const fileUrl = requiredText(c.req.query("fileUrl"), "缺少文件地址");
      const path = pathOf(fileUrl);
      found(path === undefined ? undefined : store.read(path), "文件不存在");
      // An earlier query is cut off, so signing an already signed address replaces its signature.
      // The path is known here, because found has thrown otherwise.
      return ok(c, { url: `${fileUrl.split("?")[0]}?${store.signatureOf(path!)}` });
    });
}

/** The stored files, served from the same origin. */
export function storedFiles(world: World) {
  const store = world.store(Storage);
  const tooLarge = () => {
    throw new ServiceError(413, "文件过大");
  };
  return area()
    .put(`${root}/:path{.+}`, bodyLimit({ maxSize: largestFile, onError: tooLarge }), async (c) => {
      const path = c.req.param("path");
      const securityToken = c.req.header("x-oss-security-token");
      if (!store.accepts(securityToken, path)) throw new ServiceError(403, "上传凭证无效或已过期");
      const type = c.req.header("content-type") ?? "application/octet-stream";
      // The token is kept with the file, and the type is what the reader gets back as
      // content-type.
      store.write(path, { bytes: await c.req.arrayBuffer(), type, securityToken });
      return ok(c);
    })
    .get(`${root}/:path{.+}`, (c) => {
      const path = c.req.param("path");
      const expires = c.req.query("expires");
      if (expires !== undefined && !store.isSigned(path, expires, c.req.query("signature")))
        throw new ServiceError(403, "文件地址已过期");
      const { bytes, type } = found(store.read(path), "文件不存在");
      return c.body(bytes, 200, {
        "content-type": type,
        ...noPage,
      });
    });
}

/**
 * Gives the stored path for a full or a relative address, without query and fragment:
 * "/api/storage/b/a%20c.png?x=1" gives "b/a c.png". Other addresses give undefined.
 */
const pathOf = (url: string): string | undefined => {
  const [, path] = /^(?:https?:\/\/[^/]+)?\/api\/storage\/([^?#]+)/.exec(url) ?? [];
  try {
    // A broken escape such as "%E0" makes the decoding throw, and the address then counts as
    // unknown.
    return path && decodeURIComponent(path);
  } catch {
    return undefined;
  }
};
