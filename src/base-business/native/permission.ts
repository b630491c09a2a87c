import { host } from "@host";
import { Subject } from "rxjs";

export enum PermissionStatus {
  denied = 0,
  granted = 1,
  restricted = 2,
  undetermined = 3,
  permanentlyDenied = 4,
}

export enum PermissionType {
  notification = "notification",
  microphone = "microphone",
}

/** The purposes that the client announces before a call for which the system may ask the user's permission. */
export enum PermissionPurposeType {
  cameraPermissions = 0,
  mediaPermissions = 1,
  audioPermissions = 2,
}

export class Permission {
  static checkPermission(type: PermissionType, request: boolean): Promise<PermissionStatus> {
    return host.call("PermissionHandler", "checkPermission", { type, request });
  }
}

export class PermissionEvent {
  static readonly PermissionObservable = new Subject<PermissionPurposeType>();
  static readonly PermissionCloseObservable = new Subject<void>();
}
