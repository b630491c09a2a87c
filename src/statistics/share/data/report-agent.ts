import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { EmployeeRow } from "@/user-center/staff-records";
import { read } from "../../data/statistics-agent";

export interface GetSharedMemberListRsp {
  keyword?: string;
  limit?: number;
  offset?: number;
  rows?: EmployeeRow[];
  total?: number;
}

const path = "stat/report/shared-members";

/** The employees with whom the clinic's reports are shared. */
export class ReportAgent {
  static async getSharedMemberList(): Promise<EmployeeRow[]> {
    return (await read<GetSharedMemberListRsp | undefined>(path))?.rows ?? [];
  }

  /** Replaces the whole list: whoever isn't named is removed. */
  static async postAddSharedMember(body: { employeeIds: string[] }): Promise<void> {
    await KIVApiNetwork.post(path, { body });
  }
}
