import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";

const CLINIC_STAFF = 1;
const PHONE = 1;

/** The push services that can deliver notifications to a device. */
export enum PushChannel {
  XG = 1,
  OPPO = 2,
  VIVO = 3,
  TPNS = 4,
}

/** Sends the signed-in employee's notifications to this device from now on. Answers the whole reply. */
export function deviceRegister(deviceToken: string, pushChannel: PushChannel = PushChannel.TPNS): Promise<unknown> {
  return KIVApiNetwork.post("msg/xg/register", {
    useBody: true,
    body: {
      deviceToken,
      platform: DeviceUtils.isAndroid() ? 1 : 2,
      userType: CLINIC_STAFF,
      deviceType: PHONE,
      pushChannel,
    },
  });
}

export async function deviceUnRegister(deviceToken: string): Promise<boolean> {
  const rsp = await KIVApiNetwork.delete<{ status?: { code?: number } } | undefined>("msg/xg/unregister", {
    queryParameters: { deviceToken, deviceType: PHONE },
  });
  return rsp?.status?.code === 200;
}
