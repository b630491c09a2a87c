export interface PushDevice {
  employeeId: string;
  platform: number;
  pushChannel: number;
}

/** The devices that can get notifications, by device token. A device belongs to the employee who registered it last. */
export class PushDevices {
  readonly devices = new Map<string, PushDevice>();
}
