import type { PatientKey } from "../patients/example-patients";
import type { PersonKey } from "../people/example-people";

/**
 * Conversations with the clinic that were already answered. A text alone is the patient's; with a person it is that
 * employee's.
 */
export const answeredChats: { patient: PatientKey; hoursAgo: number; lines: (string | [PersonKey, string])[] }[] = [
  {
    patient: "elder",
    hoursAgo: 2,
    lines: [
      "你好，我是吴桂芳的女儿，想给妈妈约个复查",
      ["cashier", "您好，可以在公众号里提交预约申请，我们确认后会通知您"],
      "已经提交了，约的明天上午，麻烦看一下",
    ],
  },
  { patient: "namesake", hoursAgo: 5, lines: ["痛风又犯了，提交了一个复诊的预约，请确认"] },
  {
    patient: "member",
    hoursAgo: 50,
    lines: [
      ["doctor", "何女士您好，中药吃了一周，睡眠怎么样？"],
      "入睡快多了，就是早上醒得早",
      ["doctor", "先按原方继续吃，晚上少喝茶，下周来调方"],
      "好的，谢谢医生",
    ],
  },
];
