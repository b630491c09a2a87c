/*
 * Lists when the example doctors and therapists work and when they are away. It is plain data:
 * weekly hours repeat, while absences are counted in days from the start and name one part of the
 * day.
 */
import type { ClinicKey, PersonKey } from "../people/example-people";

/**
 * One working pattern. A person has several entries if the clinic, department, weekdays or minutes
 * differ, as `travellingDoctor` does.
 */
interface ExampleSchedule {
  person: PersonKey;
  clinic: ClinicKey;
  department: string;
  /**
   * Left out where the example names no room.
   */
  room?: string;
  /** 0 is Sunday; undefined means every day */
  weekdays?: number[];
  /**
   * The names have to be 上午, 下午 or 晚上 exactly as in `partsOfDay`, because shifts and registrations
   * are matched by them. Times need two digits for the hour, since they are compared as text:
   * "8:30" would come after "12:00".
   */
  hours: [timeOfDay: string, start: string, end: string][];
  /** the time for each patient */
  minutes: number;
}

/**
 * Typed as a tuple, because a plain array literal would be inferred as `string[]` and not fit
 * `hours`. These 210 minutes hold 14 patients at 15 minutes each, or 7 at 30.
 */
const morning: [string, string, string] = ["上午", "08:30", "12:00"];
/**
 * 240 minutes: 16 patients at 15 minutes, 12 at 20 or 8 at 30. The example appointments start on
 * these steps, such as 16:45, which is 13 times 15 minutes after 13:30.
 */
const afternoon: [string, string, string] = ["下午", "13:30", "17:30"];

/** The working hours of doctors and therapists. Employees who aren't listed have no schedule. */
export const exampleSchedules: ExampleSchedule[] = [
  {
    person: "doctor",
    clinic: "riverside",
    department: "中医科",
    room: "1诊室",
    hours: [morning, afternoon],
    minutes: 15,
  },
  {
    person: "doctor",
    clinic: "riverside",
    department: "内科",
    room: "2诊室",
    weekdays: [1, 3, 5],
    hours: [["晚上", "18:00", "20:30"]],
    minutes: 15,
  },
  {
    person: "travellingDoctor",
    clinic: "riverside",
    department: "针灸推拿科",
    weekdays: [2, 4, 6],
    hours: [morning, afternoon],
    minutes: 30,
  },
  {
    person: "travellingDoctor",
    clinic: "lakeside",
    department: "中医科",
    weekdays: [1, 3, 5],
    hours: [morning, afternoon],
    minutes: 20,
  },
  {
    person: "travellingDoctor",
    clinic: "lakeside",
    department: "中医科",
    weekdays: [0, 2, 4, 6],
    hours: [["晚上", "18:30", "21:00"]],
    minutes: 20,
  },
  // the hospital only registers patients with doctors who have a schedule
  { person: "director", clinic: "hospital", department: "内科", room: "201室", hours: [morning], minutes: 15 },
  {
    person: "hospitalDoctor",
    clinic: "hospital",
    department: "儿科",
    room: "305室",
    hours: [morning, afternoon],
    minutes: 20,
  },
  { person: "travellingDoctor", clinic: "single", department: "全科", weekdays: [0], hours: [morning], minutes: 20 },
  {
    person: "owner",
    clinic: "single",
    department: "全科",
    hours: [morning, afternoon, ["晚上", "18:30", "21:00"]],
    minutes: 10,
  },
  {
    person: "dentist",
    clinic: "dental",
    department: "口腔科",
    room: "1号椅位",
    hours: [morning, afternoon],
    minutes: 30,
  },
  {
    person: "dentalConsultant",
    clinic: "dental",
    department: "口腔科",
    weekdays: [1, 2, 3, 4, 5],
    hours: [morning, afternoon],
    minutes: 30,
  },
  { person: "therapist", clinic: "riverside", department: "针灸推拿科", hours: [morning, afternoon], minutes: 30 },
  { person: "visitingTherapist", clinic: "single", department: "全科", hours: [morning], minutes: 30 },
  { person: "visitingTherapist", clinic: "dental", department: "口腔科", hours: [afternoon], minutes: 30 },
];

/** Absences of doctors, in days after the start of the service. */
export const exampleAbsences: { person: PersonKey; clinic: ClinicKey; inDays: number; timeOfDay: string }[] = [
  { person: "doctor", clinic: "riverside", inDays: 2, timeOfDay: "下午" },
  { person: "dentist", clinic: "dental", inDays: 3, timeOfDay: "上午" },
];
