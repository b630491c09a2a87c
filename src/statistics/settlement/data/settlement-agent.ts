import { TimeUtils } from "@/common-base-module/time-utils";
import { read } from "../../data/statistics-agent";
import type { SettlementStatus } from "./settlement-codes";

/** What one insurance owes the clinic for one kind of visit in a month. */
export interface SettlementStatement {
  id?: string;
  insuranceName?: string;
  visitKindName?: string;
  status?: SettlementStatus;
  visitCount?: number;
  totalAmount?: number;
  /** the insurance fund's part of the total */
  fundAmount?: number;
  /** what the patients' own accounts have paid */
  accountAmount?: number;
}

export interface SettlementPeriod {
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
}

const path = "shebao/settlement/statements";

export class SettlementAgent {
  /** All of the period in one reply. */
  static async getStatements({ beginDate, endDate }: SettlementPeriod): Promise<SettlementStatement[]> {
    const rsp = await read<{ rows?: SettlementStatement[] } | undefined>(path, {
      queryParameters: { beginDate: TimeUtils.formatDate(beginDate), endDate: TimeUtils.formatDate(endDate) },
      clearUndefined: true,
    });
    return rsp?.rows ?? [];
  }

  /** The address lapses: ask for it when the file is wanted. */
  static async getStatementPdfUrl(id: string): Promise<string> {
    return (await read<{ url: string }>(`${path}/${encodeURIComponent(id)}/pdf`)).url;
  }
}
