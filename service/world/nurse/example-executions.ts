/*
 * Replays a fixed list of example treatments through the normal execute and cancel methods, so
 * they pass the same checks as real ones. For each entry it looks for a sheet of the patient that
 * still has enough executions left. The entries build on each other, because every recorded
 * execution reduces what the next one finds.
 */
import { addHours, startOfDay, subDays } from "date-fns";
import { NeedHomeCareStatus } from "../../../src/nurse-station/data/nurse-codes";
import { Payments } from "../charge/charge-payments";
import { Charges } from "../charge/charges";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { exampleClinics, examplePeople, type PersonKey } from "../people/example-people";
import { People } from "../people/people";
import type { World } from "../world";
import type { Executions } from "./executions";

interface ExampleExecution {
  patient: PatientKey;
  executor: PersonKey;
  daysAgo: number;
  /**
   * The name must equal that of an executable item, since the sheet is searched by it.
   */
  items: [name: string, count: number][];
  comment?: string;
  effect?: Record<string, string>;
  isCanceled?: boolean;
}

const needling = { treatmentMethod: "针刺", treatmentSite: "肾俞，大肠俞，委中" };

/**
 * The oldest come first, so the counts left are right at each step. For the worker they add up to
 * 5 times 针刺治疗 and 3 times 推拿治疗; the cancelled entry doesn't count.
 */
const executions: ExampleExecution[] = [
  {
    patient: "worker",
    executor: "therapist",
    daysAgo: 11,
    items: [["针刺治疗", 1]],
    comment: "留针30分钟，无不适<br/>嘱避免久坐",
    effect: { ...needling, treatmentResponse: "酸胀", treatmentResult: "好转", etiologyPathogenesis: "气滞血瘀" },
  },
  { patient: "worker", executor: "therapist", daysAgo: 9, items: [["推拿治疗", 1]], isCanceled: true },
  {
    patient: "worker",
    executor: "therapist",
    daysAgo: 9,
    items: [
      ["针刺治疗", 1],
      ["推拿治疗", 1],
    ],
    effect: { ...needling, treatmentResult: "好转" },
  },
  {
    patient: "worker",
    executor: "therapist",
    daysAgo: 7,
    items: [
      ["针刺治疗", 2],
      ["推拿治疗", 2],
    ],
    effect: { ...needling, treatmentResult: "显效" },
  },
  { patient: "worker", executor: "therapist", daysAgo: 5, items: [["针刺治疗", 1]], comment: "疗程结束" },
  {
    patient: "visitor",
    executor: "nurse",
    daysAgo: 0,
    items: [
      ["0.9%氯化钠注射液", 1],
      ["吸入用布地奈德混悬液", 1],
    ],
    comment: "雾化15分钟，配合良好",
  },
];

/** Executes a part of the example treatments. */
export function executeExamples(world: World, store: Executions): void {
  // creating the payments first makes sure that the example sheets are paid
  world.store(Payments);
  const people = world.store(People);
  const { clinicId } = exampleClinics.riverside;
  const sheets = world.store(Charges).list(clinicId, {});
  for (const { patient, executor, daysAgo, items, comment, effect, isCanceled } of executions) {
    const member = people.member(examplePeople[executor].id, clinicId)!;
    // Past executions are set to 15:00 of their day. Today's uses the current time, since 15:00
    // might still lie ahead.
    const created = daysAgo === 0 ? world.now() : addHours(startOfDay(subDays(world.now(), daysAgo)), 15);
    // The sheet must be older than the execution, and every item must have enough left on that
    // same sheet.
    const sheet = sheets.find(
      (one) =>
        one.patient?.id === examplePatients[patient].id &&
        one.created < created &&
        items.every(([name, count]) =>
          store
            .itemsOf(one)
            .some((item) => item.name === name && item.total - store.executedCount(one, item.id) >= count),
        ),
    );
    // An entry without a suitable sheet is skipped silently.
    if (!sheet) continue;
    const wanted = items.map(([name, count]) => ({
      id: store.itemsOf(sheet).find((item) => item.name === name)!.id,
      count,
    }));
    // The effect's id consists of patient and day, so two entries with effects for one patient on
    // the same day would share it.
    const details = {
      comment,
      needExecuteEffect: !!effect,
      effectVisibleForPatient: false,
      effects: effect ? [{ id: `effect-${patient}-${daysAgo}`, ...effect, attachments: [] }] : [],
      needHomeCare: NeedHomeCareStatus.none,
    };
    // The cancelled example is executed first and then cancelled an hour later, so it remains in
    // the history.
    const execution = store.execute(member, wanted, [member.employee], details, created);
    if (isCanceled) store.cancel(execution, member.employee, addHours(created, 1));
  }
}
