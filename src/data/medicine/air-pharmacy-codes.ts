// The service imports this file too, so it must not import anything.

/** The state in which an outside pharmacy supplies a herbal prescription. */
export enum MedicineScopeId {
  chineseMedicinePiece = "1",
  chineseMedicineGranule = "2",
  jianYao = "3",
  zhiGao = "4",
  daFen = "5",
  keLi = "8",
  /** decocted by the patient */
  zhiJian = "9",
  /** decocted by the pharmacy */
  daiJian = "10",
  pingZhuang = "11",
  daiZhuang = "12",
  puTongDaFen = "13",
  jingPinDaFen = "14",
  shuiWan = "15",
  xiaoMiWan = "16",
  daMiWan = "17",
  nongSuoShuiMiWan = "18",
  shuiMiWan = "19",
  jingPinShuiMiWan = "20",
  jingPinDaMiWan = "21",
  jingPinShuiWan = "22",
  nongSuoShuiWan = "23",
}

/** What an outside pharmacy makes from the herbs. These ids share a number range with `MedicineScopeId`. */
export enum UsageScopeId {
  daFen = "5",
  zhiWan = "6",
}
