import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A term; or a medicine on the market, whether the clinic has it or not. */
export class SuggestSearchItem {
  id?: string;
  name?: string;
  type?: string;

  medicineCadn?: string;
  medicineTradeName?: string;
  medicineBarCode?: string;
  medicineApprovedCode?: string;
  medicineManufacturer?: string;
  medicineSpec?: string;
  medicineType?: number;
  medicineSubType?: number;
  medicineDosageForm?: string;
  /** of the smallest piece: 0.25 and g */
  medicineDosageNum?: number;
  medicineDosageUnit?: string;
  /** pieces in a package: 24 and 粒 */
  medicineDosageFormNum?: number;
  medicineDosageFormUnit?: string;
  medicinePackageUnit?: string;
}

export class SuggestSearchRsp {
  @JsonProperty({ type: Array, clazz: SuggestSearchItem })
  hits?: SuggestSearchItem[];
  offset?: number;
  limit?: number;
  total?: number;
}

export interface SuggestQuery {
  keyword: string;
  /** the dictionary: syndromes or therapies of Chinese medicine */
  client: "tcm-syndrome" | "tcm-therapy";
  offset?: number;
  limit?: number;
}

/** Completes what somebody types, from the service's dictionaries. */
export class SuggestService {
  static suggestSearch(queryParameters: SuggestQuery): Promise<SuggestSearchRsp> {
    return KIVApiNetwork.get("suggest/search", { queryParameters, clazz: SuggestSearchRsp });
  }

  /** What the code on a package stands for. */
  static suggestSearchByBarCode(code: string, cadn = "", tradeName = ""): Promise<SuggestSearchRsp> {
    const queryParameters = { client: "medicine-code", key_word: code, cadn, tradeName };
    return KIVApiNetwork.get("suggest/search", { queryParameters, clazz: SuggestSearchRsp });
  }
}
