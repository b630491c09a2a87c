/*
 * Loads the chain's approval settings and the steps of one approval, and sends the decision on a
 * step. Loaded data becomes class instances, because getters such as `currentTask` don't exist on
 * plain JSON objects. The `execTaskId` of a loaded step is what a decision is addressed to.
 */
import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ApprovalTaskStatus } from "./inventory-codes";

/** One of the chain's approval settings. */
export class ApprovalSettingItem {
  approvalDesc?: string;
  approvalName?: string;
  business?: string;
  canClose?: number;
  id?: string;
  mode?: number;
  /** 1: switched on */
  status?: number;
  type?: number;
  typeName?: string;

  /** Changed prices need an approval. */
  get isOpenAdjustmentPrice(): boolean {
    // A setting for another business gives false even when switched on, so one setting's answer
    // doesn't speak for the whole list.
    return this.business === "marketingPriceAdjustment" && this.status === 1;
  }
}

/** One step of an approval. */
export class ApprovalTaskItem {
  execTaskId?: string;
  name?: string;
  order?: number;
  status?: ApprovalTaskStatus;
  /** the role that decides */
  assigneeRoleDesc?: string;
  assigneeUser?: { id?: string; name?: string };
  candidateUsers?: { id?: string; name?: string }[];
  comments?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  endTime?: Date;
}

/** The way of one order of a drugstore through its approval. */
export class ApprovalInstDetail {
  @JsonProperty({ type: Array, clazz: ApprovalTaskItem })
  tasks?: ApprovalTaskItem[];

  get currentTask(): ApprovalTaskItem | undefined {
    // Takes the first match in the array's order, without looking at `order`; undefined when no
    // step is under review or the tasks are missing.
    return this.tasks?.find(({ status }) => status === ApprovalTaskStatus.underReview);
  }
}

export interface ApprovalTaskReq {
  comments: string;
  /** 1: the approver has changed `variables`, the approval's data */
  variableUpdated: 0 | 1;
  variables?: object;
}

export class InventoryPharmacyAgent {
  static getApprovalInstDetail(instId: string): Promise<ApprovalInstDetail> {
    return KIVApiNetwork.get(`goods/approval-instances/${instId}`, { clazz: ApprovalInstDetail });
  }

  static answerApprovalTask(execTaskId: string, pass: boolean, body: ApprovalTaskReq): Promise<unknown> {
    // The decision is part of the path, not of the body: `pass` true ends it in `agree`, false in
    // `reject`.
    return KIVApiNetwork.put(`goods/approval-tasks/${execTaskId}/${pass ? "agree" : "reject"}`, { body });
  }

  static async getApprovalSettingList(): Promise<ApprovalSettingItem[]> {
    const settings = await KIVApiNetwork.get<object[] | undefined>("goods/approval-settings");
    // A missing answer becomes an empty list, so callers needn't check for undefined.
    return (settings ?? []).map((setting) => JsonMapper.deserialize(ApprovalSettingItem, setting));
  }
}
