// Runs the chosen measurements against a server of its own and prints their medians beside the
// limits. The server is filled with the large records first, then one phone signs in and is used
// for all subjects in turn. Each run adds its values to `results`, from which the table is made at
// the end.
process.env.TZ = "Asia/Shanghai";

import { loadavg } from "node:os";
import { startServer } from "../../service/server";
import { measureChat, prepareChats } from "./chats";
import { type FigureKey, figures, type Measured, median } from "./figures";
import { measureFirstSheets } from "./first-sheets";
import { makeLargeRecords } from "./large-records";
import { measureSamples } from "./long-pages";
import { measureMemory } from "./memory";
import { Phone } from "./phone";
import { measureHerbs } from "./prescriptions";
import { measureAreas, measureStart } from "./start";
import { measureStockCheck, measureStockIn } from "./stock-orders";

const runs = 5;
const examplePassword = "bench";

/**
 * A map keeps the order of insertion, so the table lists the figures in the order in which they
 * were measured.
 */
const results = new Map<FigureKey, number[]>();

function keep(measured: Measured): void {
  for (const [key, value] of Object.entries(measured) as [FigureKey, number][])
    results.set(key, [...(results.get(key) ?? []), value]);
}

function printTable(): void {
  const rows = [["", "measured", "at most", ""]];
  for (const [key, values] of results) {
    const { name, most, unit } = figures[key];
    const measured = median(values);
    // Values below 10 keep one decimal and others none: 1.26 becomes 1.3 and 812.4 becomes 812.
    // `Number` drops a trailing zero, so 2.0 is shown as 2.
    const text = (value: number) => `${Number(value.toFixed(value < 10 ? 1 : 0))} ${unit}`.trim();
    // Compares the exact value, not the rounded one: 1.34 is printed as 1.3 but misses a limit of
    // 1.3.
    rows.push([name, text(measured), text(most), measured <= most ? "holds" : "MISSED"]);
  }
  // The last column isn't padded, so it needs no width.
  const widths = [0, 1, 2].map((column) => Math.max(...rows.map((row) => row[column]!.length)));
  for (const [name, ...cells] of rows)
    console.log(
      [name!.padEnd(widths[0]!), cells[0]!.padStart(widths[1]!), cells[1]!.padStart(widths[2]!), cells[2]].join("  "),
    );
}

/**
 * The keys are the names accepted on the command line, and their order is the order of a run
 * without names.
 */
const subjects: Record<string, { runs: number; measure: (phone: Phone) => Promise<Measured> }> = {
  start: { runs, measure: measureStart },
  samples: { runs, measure: measureSamples },
  sheets: { runs, measure: measureFirstSheets },
  check: { runs, measure: measureStockCheck },
  "stock-in": { runs, measure: measureStockIn },
  herbs: { runs, measure: measureHerbs },
  chat: { runs, measure: measureChat },
  // measured once, because the results hardly vary
  memory: { runs: 1, measure: measureMemory },
  areas: { runs: 1, measure: measureAreas },
};
const named = process.argv.slice(2);
/**
 * Checked before the server and the browser start, so that a typing error ends the run at once.
 */
const unknown = named.filter((name) => !(name in subjects));
if (unknown.length > 0) {
  console.error(`Nothing is called ${unknown.join(", ")}. There are: ${Object.keys(subjects).join(", ")}`);
  process.exit(1);
}
const chosen = named.length > 0 ? named : Object.keys(subjects);

const server = await startServer({ examplePassword, log: () => {} });
await makeLargeRecords(server.service);
const phone = await Phone.start(server.address);

try {
  await phone.signIn(examplePassword);
  // Done once and not per run, as it only sets up the conversations.
  if (chosen.includes("chat")) await prepareChats(phone, server.service);
  for (const name of chosen) {
    const { runs: times, measure } = subjects[name]!;
    for (let run = 1; run <= times; run++) {
      console.log(`${name}: run ${run} of ${times} …`);
      keep(await measure(phone));
    }
  }
  printTable();
  console.log(
    `\n390 × 844, processor slowed 4 times, median of ${runs} runs. Load of this machine: ${loadavg()[0]!.toFixed(1)}`,
  );
} finally {
  // Also reached when a measurement fails. The browser closes before the server it talks to.
  await phone.close();
  await server.close();
}
