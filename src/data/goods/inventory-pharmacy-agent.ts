import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { ApprovalTaskStatus } from "@/data/goods/stock-codes";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A setting of the chain that tells what needs approval. */
export class ApprovalSettingItem {
  approvalDesc?: string;
  approvalName?: string;
  business?: string;
  canClose?: number;
  id?: string;
  mode?: number;
  /** 1: on */
  status?: number;
  type?: number;
  typeName?: string;

  /** Whether price changes need approval. */
  get isOpenAdjustmentPrice(): boolean {
    return this.business === "marketingPriceAdjustment" && this.status === 1;
  }
}

/** A step in an approval. */
export class ApprovalTaskItem {
  execTaskId?: string;
  name?: string;
  order?: number;
  status?: ApprovalTaskStatus;
  /** the role that must approve */
  assigneeRoleDesc?: string;
  assigneeUser?: { id?: string; name?: string };
  candidateUsers?: { id?: string; name?: string }[];
  comments?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  endTime?: Date;
}

/** The steps by which an order of a drugstore is approved. */
export class ApprovalInstDetail {
  @JsonProperty({ type: Array, clazz: ApprovalTaskItem })
  tasks?: ApprovalTaskItem[];

  get currentTask(): ApprovalTaskItem | undefined {
    return this.tasks?.find(({ status }) => status === ApprovalTaskStatus.underReview);
  }
}

export interface ApprovalTaskReq {
  comments: string;
  /** 1: the approver has changed `variables`, the data to approve */
  variableUpdated: 0 | 1;
  variables?: object;
}

export class InventoryPharmacyAgent {
  static getApprovalInstDetail(instId: string): Promise<ApprovalInstDetail> {
    return KIVApiNetwork.get(`goods/approval-instances/${instId}`, { clazz: ApprovalInstDetail });
  }

  static answerApprovalTask(execTaskId: string, pass: boolean, body: ApprovalTaskReq): Promise<unknown> {
    return KIVApiNetwork.put(`goods/approval-tasks/${execTaskId}/${pass ? "agree" : "reject"}`, { body });
  }

  static async getApprovalSettingList(): Promise<ApprovalSettingItem[]> {
    const settings = await KIVApiNetwork.get<object[] | undefined>("goods/approval-settings");
    return (settings ?? []).map((setting) => JsonMapper.deserialize(ApprovalSettingItem, setting));
  }
}
