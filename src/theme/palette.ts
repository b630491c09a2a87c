/**
 * The colours of both themes. Each row: names, value in the normal theme, value in the Chinese medicine theme. Names in
 * one row share a value on purpose. No imports here: the script that draws the pictures reads this file too.
 */
const rows = [
  [["white", "S1"], "#FFFFFF", "#FFFFFF"],

  // texts
  [["T1", "black"], "#19252B", "#29241E"],
  [["T2", "T6", "t2"], "#48555C", "#59534A"],
  [["T3", "T4", "T9", "t3", "t4"], "#5B676E", "#6A635A"],
  [["T1Mask30"], "#5E666B", "#696662"],

  // accent
  [["mainColor", "theme2", "B1", "selectTipColor"], "#0A6CA0", "#2E6748"],
  [["mainColorPress", "theme1"], "#075580", "#215339"],
  [["mainColor_08", "theme2_08", "theme2Mask8", "B10"], "#EBF3F7", "#EEF3F0"],
  [["theme2_05"], "#F3F8FA", "#F5F7F6"],
  [["theme4"], "#A9CCDE", "#B6CABF"],
  [["sheBaoCardOnTouch_bg"], "#D8E7F0", "#DEE7E2"],

  // colours with a meaning: errors, warnings, success
  [["R2", "red", "errorBorder", "abnormalColor"], "#C12E2B", "#B83022"],
  [["Y2", "chargeRefundTagColor"], "#905918", "#92581B"],
  [["Y4", "Y7"], "#F2EBE3", "#F2EBE4"],
  [["G2", "canAppointmentColor"], "#247448", "#407135"],
  [["B2"], "#4160A7", "#376285"],
  [["B2Mask20"], "#E8ECF4", "#E7ECF0"],
  [["B3"], "#BCC7E0", "#B9C8D4"],
  [["malePatientColor"], "#32669A", "#396588"],
  [["femalePatientColor"], "#AE4564", "#A44A5C"],

  // surfaces and lines
  [
    [
      "window_bg",
      "contentBgColor",
      "panelBg",
      "prescriptionBg",
      "bg1",
      "whiteSmoke",
      "F6",
      "S2",
      "P6",
      "dialogBtnPress",
    ],
    "#F1F4F6",
    "#F6F2EB",
  ],
  [["D2", "P5", "buttonPressed"], "#E3E8EB", "#E9E4DB"],
  [["dividerLineColor", "divingLineColor", "P3"], "#DADFE3", "#E1DBD2"],
  [["P1", "bdColor", "bottomBtnDisable"], "#808B92", "#8D877F"],
  [["keyboardBg"], "#D3DADE", "#DBD5CA"],
  [["transparent"], "transparent", "transparent"],
] as const;

export type ColorName = (typeof rows)[number][0][number];
export type ColorSet = Record<ColorName, string>;

function colorSet(column: 1 | 2): Readonly<ColorSet> {
  return Object.fromEntries(rows.flatMap((row) => row[0].map((name) => [name, row[column]]))) as ColorSet;
}

export const NormalColor = colorSet(1);
export const ChineseMedicineColor = colorSet(2);
