process.env.TZ = "Asia/Shanghai";

import { loadavg } from "node:os";
import { startServer } from "../../service/server";
import { type FigureKey, figures, type Measured, quantile } from "./figures";
import { measureForm, measureList, openSamples } from "./long-pages";
import { measureMemory } from "./memory";
import { Phone } from "./phone";
import { measureAreas, measureStart } from "./start";

const runs = 5;
const examplePassword = "bench";

const results = new Map<FigureKey, number[]>();

function keep(measured: Measured): void {
  for (const [key, value] of Object.entries(measured) as [FigureKey, number][])
    results.set(key, [...(results.get(key) ?? []), value]);
}

function printTable(): void {
  const rows = [["", "measured", "at most", ""]];
  for (const [key, { name, most, unit }] of Object.entries(figures)) {
    const median = quantile(results.get(key as FigureKey)!, 0.5);
    const text = (value: number) => `${Number(value.toFixed(unit === "MB" ? 1 : 0))} ${unit}`.trim();
    rows.push([name, text(median), text(most), median <= most ? "holds" : "MISSED"]);
  }
  const widths = [0, 1, 2].map((column) => Math.max(...rows.map((row) => row[column]!.length)));
  for (const [name, ...cells] of rows)
    console.log(
      [name!.padEnd(widths[0]!), cells[0]!.padStart(widths[1]!), cells[1]!.padStart(widths[2]!), cells[2]].join("  "),
    );
}

const server = await startServer({ examplePassword, log: () => {} });
const phone = await Phone.start(server.address);
try {
  await phone.signIn(examplePassword);
  for (let run = 1; run <= runs; run++) {
    console.log(`Run ${run} of ${runs} …`);
    keep(await measureStart(phone));
    await openSamples(phone);
    keep(await measureList(phone));
    keep(await measureForm(phone));
  }
  // these hardly differ between runs
  keep(await measureMemory(phone));
  keep(await measureAreas(phone));
  printTable();
  console.log(
    `\n390 × 844, processor slowed 4 times, median of ${runs} runs. Load of this machine: ${loadavg()[0]!.toFixed(1)}`,
  );
} finally {
  await phone.close();
  await server.close();
}
