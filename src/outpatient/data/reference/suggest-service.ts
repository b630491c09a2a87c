import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** A term, or any medicine on the market. */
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
  /** the dose of the smallest piece, such as 0.25 and "g" */
  medicineDosageNum?: number;
  medicineDosageUnit?: string;
  /** the pieces in a package, such as 24 and "粒" */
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
  /** the dictionary to search: syndromes or therapies of Chinese medicine */
  client: "tcm-syndrome" | "tcm-therapy";
  offset?: number;
  limit?: number;
}

/** Suggests completions for typed text, from the service's dictionaries. */
export class SuggestService {
  static suggestSearch(queryParameters: SuggestQuery): Promise<SuggestSearchRsp> {
    return KIVApiNetwork.get("suggest/search", { queryParameters, clazz: SuggestSearchRsp });
  }

  /** The medicine with this code on its package. */
  static suggestSearchByBarCode(code: string, cadn = "", tradeName = ""): Promise<SuggestSearchRsp> {
    const queryParameters = { client: "medicine-code", key_word: code, cadn, tradeName };
    return KIVApiNetwork.get("suggest/search", { queryParameters, clazz: SuggestSearchRsp });
  }
}
