import { userCenter } from "@/user-center/user-center";

export interface Organ {
  /** the chain's id when it is the head office */
  id?: string | undefined;
  name?: string | undefined;
  shortName?: string | undefined;
}

/** What orders call a clinic. A clinic of its own is its chain, but nobody's head office. */
export function organName(organ: Organ | undefined): string {
  const { clinic } = userCenter;
  const isHeadOffice = !!organ?.id && organ.id === clinic?.chainId && !clinic.isNormalClinic;
  return isHeadOffice ? "总部" : organ?.shortName || organ?.name || "";
}
