import { draw, labelled } from "@testing/draw";
import { quiet } from "@testing/user";
import { expect, test } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { currentOutpatientConfig } from "@/data/settings/outpatient-config-store";
import type { OutPatientInvoicePageBloc } from "../invoice/bloc/invoice-bloc";
import { OutpatientSetting } from "./outpatient-setting";

test("each choice reaches the sheet at once, in settings of its own", async () => {
  const outpatientConfig = currentOutpatientConfig();
  const sent: OutpatientConfig[] = [];
  const requestChangeSetting = (config: OutpatientConfig) => sent.push(config);
  const bloc = { currentState: { outpatientConfig }, requestChangeSetting } as unknown as OutPatientInvoicePageBloc;
  draw(<KIVNavigator initialRoute={{ page: <OutpatientSetting bloc={bloc} /> }} />);
  for (const choice of ["中医", "诊断", "外治处方"]) {
    labelled(choice).click();
    await quiet();
  }
  // A tongue that was never set counts as 0, so that the first row can be compared.
  const fields = ({ medicalRecord, prescription }: OutpatientConfig) => [
    ...[medicalRecord!.type, medicalRecord!.tongue ?? 0, medicalRecord!.diagnosis],
    prescription!.externalSwitch,
  ];
  // The first row is the sheet's own config, read after all clicks and still unchanged. 中医 then
  // sets type and tongue to 1, 诊断 goes from 1 to 0, and 外治处方 does the same.
  expect([outpatientConfig, ...sent].map(fields)).toEqual([
    [0, 0, 1, 1],
    [1, 1, 1, 1],
    [1, 1, 0, 1],
    [1, 1, 0, 0],
  ]);
});
