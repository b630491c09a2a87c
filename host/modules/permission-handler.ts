import type { HostModule } from "./module";
import { options } from "./options";

const STATUS: Record<PermissionState, number> = { denied: 0, granted: 1, prompt: 3 };
const BROWSER_NAMES: Record<string, string> = { notification: "notifications" };

export const permissionHandler: HostModule = {
  /** Never asks the user: the browser does so itself when the microphone or camera is used. */
  async checkPermission({ type }: { type: string }): Promise<number> {
    const chosen = options.permissions[type];
    if (chosen !== undefined) return chosen;
    const name = (BROWSER_NAMES[type] ?? type) as PermissionName;
    return STATUS[(await navigator.permissions.query({ name })).state];
  },
};
