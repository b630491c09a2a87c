/*
 * Runs the simulated clinic in one of three ways, chosen by environment variables: three fixed
 * days by default, new days for some minutes, or a given story whose outcome is printed.
 */
import { expect, test } from "vitest";
import { kindOf, live, rollDay, shorten } from "./day";
import { wrongIn } from "./laws";
import { after } from "./story";

const minutes = Number(process.env.ROAM_MINUTES ?? 0);
/**
 * If unset, `rollDay` uses its default, an empty prefix that matches every name.
 */
const people = process.env.ROAM_PEOPLE?.split(" ");
const story = process.env.ROAM_STORY?.split("\n") ?? [];

test.skipIf(minutes || story.length).each([1, 2, 3])("day %i in the clinic breaks no law", async (seed) => {
  expect(await live(rollDay(seed, 20))).toBeUndefined();
});

/** Lives through new days. A fault is told once, with its shortest story, and then ignored. */
test.runIf(minutes)("roams", { timeout: 0 }, async () => {
  // Checked only between days, so a day that has begun is finished, and shortened if it fails.
  const end = performance.now() + minutes * 60_000;
  const known = new Set<string>();
  // Setting `ROAM_SEED` to a printed seed starts with that day again, given the same people.
  const first = Number(process.env.ROAM_SEED ?? Math.floor(Math.random() * 1e6));
  let seed = first;
  for (; performance.now() < end; seed++) {
    const day = rollDay(seed, 60, people);
    const fault = await live(day, known);
    if (!fault) continue;
    process.stdout.write(`\nseed ${seed}: ${fault.wrong}\nLooking for the shortest story …\n`);
    const { wrong, story } = await shorten(day, fault, known);
    // Stored without its numbers and ids, so later days pass over similar faults and can reach
    // others.
    known.add(kindOf(wrong));
    process.stdout.write(`  ${story.join("\n  ")}\n  => ${wrong}\n`);
  }
  process.stdout.write(`\n${seed - first} days, ${known.size} faults\n`);
});

test.runIf(story.length)("tells what a story leads to", async () => {
  const lines = await after(story, ({ clinic, texts, offers }) => [
    texts.join(" | "),
    `=> ${offers.map(({ text }) => text).join(" | ")}`,
    ...wrongIn(clinic).map((one) => `wrong: ${one}`),
  ]);
  process.stdout.write(`\n${lines.join("\n")}\n`);
});
