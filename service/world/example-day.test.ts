/*
 * Starts the service at seven different times, one for each weekday, and checks that the clinic
 * has work waiting at each of them. Registration times are read straight from the world, while the
 * three queues are fetched as the signed-in employees would see them.
 */
import { expect, test } from "vitest";
import { createService } from "../app";
import { minutesOf, timeOn } from "../dates";
import { signIn } from "../testing";
import { examplePeople } from "./people/example-people";
import { People } from "./people/people";
import { Registrations } from "./registration/registrations";

/**
 * The order must follow the weekdays, since the index is added to the 21st: the third entry
 * becomes 2026-12-23T12:30:00+08:00, its first three characters cut off.
 */
const days = ["周一 09:10", "周二 14:00", "周三 12:30", "周四 20:45", "周五 23:50", "周六 02:30", "周日 07:05"];

// 2026-12-21 is a Monday
test.each(days.map((day, index) => [day, `2026-12-${21 + index}T${day.slice(3)}:00+08:00`]))(
  "whoever starts the clinic on %s finds it at work",
  async (_, start) => {
    // The clock stands still at the start time, so slow runs cannot shift the results.
    const service = createService({ now: () => Date.parse(start), log: () => {} });
    const [doctor, cashier, pharmacist] = (["doctor", "cashier", "pharmacist"] as const).map((one) =>
      signIn(service, one),
    );
    // all patients came close to the time on the board
    const { world } = service;
    const { clinic } = world.store(People).worksOf(examplePeople.doctor.id)[0]!;
    for (const { consultation, created, start: place } of world.store(Registrations).list(clinic, {}))
      if (consultation) expect(Math.abs(minutesOf(place)! - minutesOf(timeOn(created))!)).toBeLessThan(90);
    const { result: queue } = await doctor!.get("outpatients?tab=0&keyword=&offset=0&limit=50");
    expect(queue.filter(({ status }: any) => status === 0).length).toBeGreaterThan(2);
    expect((await cashier!.get("charge?tab=0&keyword=&offset=0&limit=20")).result.length).toBeGreaterThan(0);
    expect((await pharmacist!.get("pharmacy/dispensings?keyword=&offset=0&limit=20")).result.length).toBeGreaterThan(0);
  },
);
