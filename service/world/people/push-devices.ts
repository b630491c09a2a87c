export interface PushDevice {
  employeeId: string;
  platform: number;
  pushChannel: number;
}

/** The devices that notifications would go to, by the token of the device. It belongs to whoever registered it last. */
export class PushDevices {
  readonly devices = new Map<string, PushDevice>();
}
