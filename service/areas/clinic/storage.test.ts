/*
 * Takes files through the whole path of storing and reading, against a service whose clock the
 * test controls. A credential is requested first, its token then goes with the upload, and the
 * stored file is read by its plain or signed address. The second test checks that a credential
 * stays bound to the folder of its clinic.
 */
import { expect, test } from "vitest";
import { createService } from "../../app";
import { signIn } from "../../testing";

test("a file is stored with a credential only, and its signed address ends", async () => {
  // The service asks for the time through the closure, so raising this variable later moves its
  // clock too.
  let now = Date.now();
  const service = createService({ now: () => now });
  const doctor = signIn(service, "doctor");
  const { kivBaseUrlPrefix, endpoint, bucket, fileDir, securityToken } = await doctor.post(
    "interfaces/oss-proxy/sts-token",
    {},
  );
  // The space and the Chinese characters make sure that encoded addresses lead back to the same
  // path.
  const key = `${fileDir}/medical-record/舌象 1.png`;
  const put = (token: string) =>
    service.fetch(
      new Request(encodeURI(`${endpoint}/${bucket}/${key}`), {
        method: "PUT",
        headers: { "x-oss-security-token": token, "content-type": "image/png" },
        body: new Uint8Array([1, 2, 3]),
      }),
    );
  const read = (url: string) => service.fetch(new Request(url));
  const fileUrl = encodeURI(`${kivBaseUrlPrefix}/${key}`);

  expect((await put("made up")).status).toBe(403);
  // The refused upload must not have left a file behind.
  expect((await read(fileUrl)).status).toBe(404);
  expect((await put(securityToken)).status).toBe(200);
  // a second credential of the same clinic can't replace it
  const colleague = await signIn(service, "cashier").post("interfaces/oss-proxy/sts-token", {});
  expect((await put(colleague.securityToken)).status).toBe(403);
  const stored = await read(fileUrl);
  expect(stored.headers.get("content-type")).toBe("image/png");
  expect([...new Uint8Array(await stored.arrayBuffer())]).toEqual([1, 2, 3]);

  const { url } = await doctor.get(`interfaces/oss-proxy/sign-file-url?fileUrl=${encodeURIComponent(fileUrl)}`);
  expect((await read(url)).status).toBe(200);
  // A changed first digit claims another end than the one that was signed, so the signature no
  // longer fits.
  expect((await read(url.replace(/expires=\d/, "expires=9"))).status).toBe(403);
  // Two hours later, both the signed address and the upload credential have ended.
  now += 2 * 60 * 60 * 1000;
  expect((await read(url)).status).toBe(403);
  expect((await put(securityToken)).status).toBe(403);
});

test("a clinic can't store among another one's files", async () => {
  const service = createService();
  const doctor = signIn(service, "doctor", "riverside");
  const other = "clinic-lakeside";
  await expect(doctor.post("interfaces/oss-proxy/sts-token", { fileDir: `${other}/im` })).rejects.toThrow("403");
  const { endpoint, bucket, fileDir, securityToken } = await doctor.post("interfaces/oss-proxy/sts-token", {});
  const put = (folder: string) =>
    service.fetch(
      new Request(`${endpoint}/${bucket}/${folder}/1.png`, {
        method: "PUT",
        headers: { "x-oss-security-token": securityToken },
        body: new Uint8Array([1]),
      }),
    );
  expect((await put(fileDir)).status).toBe(200);
  // Only the clinic's part of the folder is exchanged, so the refusal comes from the credential's
  // folder and not from a malformed path.
  expect((await put(fileDir.replace("clinic-riverside", other))).status).toBe(403);
});
