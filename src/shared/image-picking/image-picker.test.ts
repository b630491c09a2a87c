/*
 * Checks picking and uploading with a simulated host and the development service. The host's
 * answer stands for what the employee picked, and the uploaded picture is read back from the
 * service by its address. Answers and recorded calls belong to one test, since the host is reset
 * before each.
 */
import { signInAs } from "@testing/sign-in";
import { answerCall, developmentService, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { PermissionEvent, PermissionPurposeType } from "@/base-business/native/permission";
import { OssSignAgent } from "@/base-business/oss/oss-agents";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { session } from "@/base-business/session";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { FileUtils } from "@/common-base-module/file-utils";
import { files } from "../../../host/modules/files/files";
import { ImagePicker, ImagePickerSource } from "./image-picker";

const { camera, gallery } = ImagePickerSource;

beforeEach(resetHost);

/**
 * Hands the request straight to the service object and returns the parts of the reply that the
 * tests compare.
 */
async function read(url: string) {
  const reply = await (await developmentService()).fetch(new Request(url));
  return { status: reply.status, type: reply.headers.get("content-type"), text: await reply.text() };
}

test("each picture is stored under an address of its own, from which it can be read", async () => {
  const covered = vi.spyOn(LoadingDialog.prototype, "show");
  await signInAs("doctor");
  const path = "/temporary/IMG_0001.JPG";
  const folder = `${session.clinic!.clinicId}/${OssUpdateModules.MEDICAL_RECORD}`;
  answerCall("ImagePicker", "pickImage", () => ({ path, width: 1440, height: 1920 }));
  // Each call overwrites the same file on the device, so the two pictures differ in content alone.
  // If the address came from the file name, reading "tongue" would give "pulse".
  const upload = async (content: string) => {
    await files.write(path, new Blob([content]));
    return (await ImagePicker.pickImageAndUpload(camera, folder))!;
  };
  const tongue = await upload("tongue");
  const pulse = await upload("pulse");
  // Once for each upload, because no `onPicked` is passed.
  expect(covered).toHaveBeenCalledTimes(2);
  expect(tongue).toMatchObject({ filePath: path, size: { width: 1440, height: 1920 } });
  // The name is a new one, and the ending `.JPG` has become `.jpg`.
  expect(tongue.url).toMatch(new RegExp(`/${folder}/\\w+\\.jpg$`));
  expect(await read(tongue.url)).toEqual({ status: 200, type: "image/jpeg", text: "tongue" });
  expect((await read(pulse.url)).text).toBe("pulse");
  expect((await read((await OssSignAgent.getFileSignUrl(pulse.url)).url!)).text).toBe("pulse");
});

test("a cancelled pick stores nothing, and a refused upload is no success", async () => {
  await signInAs("doctor");
  answerCall("ImagePicker", "pickImage", () => undefined);
  expect(await ImagePicker.pickImageAndUpload(gallery, "x/im")).toBeUndefined();
  await FileUtils.writeAsString("/temporary/1.png", "picture");
  answerCall("ImagePicker", "pickImage", () => ({ path: "/temporary/1.png", width: 1, height: 1 }));
  // The folder does not start with the signed-in clinic's id, so the service refuses, and the
  // error reaches the caller instead of an undefined result.
  await expect(ImagePicker.pickImageAndUpload(gallery, "another-clinic/im")).rejects.toMatchObject({ code: 403 });
});

test.each([
  [camera, PermissionPurposeType.cameraPermissions],
  [gallery, PermissionPurposeType.mediaPermissions],
])("before the host asks, the employee is told why: %s", async (source, purpose) => {
  // Collects the notices and the host's call in one list, which makes their order testable.
  const told: unknown[] = [];
  const bag = PermissionEvent.PermissionObservable.subscribe((type) => told.push(type));
  bag.add(PermissionEvent.PermissionCloseObservable.subscribe(() => told.push("over")));
  // Returns nothing, as for a cancelled pick; the closing notice must follow all the same.
  answerCall("ImagePicker", "pickImage", () => {
    told.push("asked");
  });
  await ImagePicker.pickImage({ source, maxWidth: 800, imageQuality: 60 });
  bag.unsubscribe();
  expect(told).toEqual([purpose, "asked", "over"]);
  // The given width of 800 is kept, and the missing height falls back to 1920.
  expect(hostCalls.at(-1)!.args).toEqual({ source, maxWidth: 800, maxHeight: 1920, imageQuality: 60 });
});
