/*
 * Finds out whether opening and leaving the consultation sheet leaves memory behind. It takes the
 * heap size and the number of subscriptions before and after 20 visits and returns the
 * differences, so what the app holds permanently cancels out.
 */
import type { Measured } from "./figures";
import type { Phone } from "./phone";

const rounds = 20;

async function openAndLeaveSheet(phone: Phone, times: number): Promise<void> {
  for (let round = 0; round < times; round++) {
    await phone.tap("快速接诊");
    await phone.text("完成接诊").waitFor();
    await phone.rest();
    await phone.back();
    // The next round may begin only when the old sheet has left the document, or its text would
    // pass for the new one.
    await phone.text("完成接诊").waitFor({ state: "detached" });
  }
}

async function heapSize(phone: Phone): Promise<number> {
  // Collects garbage first, so that objects merely waiting for it don't count as growth.
  await phone.devtools.send("HeapProfiler.collectGarbage");
  const { usedSize } = await phone.devtools.send("Runtime.getHeapUsage");
  return usedSize / 1024 / 1024;
}

/** The number of subscriptions in memory, whether or not they are used. */
async function subscriptions(phone: Phone): Promise<number> {
  let text = "";
  // The snapshot arrives as pieces of one JSON text, so the listener is set before the request and
  // the text is parsed when it has ended.
  const collect = ({ chunk }: { chunk: string }) => {
    text += chunk;
  };
  phone.devtools.on("HeapProfiler.addHeapSnapshotChunk", collect);
  await phone.devtools.send("HeapProfiler.takeHeapSnapshot", { reportProgress: false });
  phone.devtools.off("HeapProfiler.addHeapSnapshotChunk", collect);
  const { snapshot, nodes, strings } = JSON.parse(text);
  const fields: string[] = snapshot.meta.node_fields;
  const types: string[] = snapshot.meta.node_types[0];
  const [type, name] = [fields.indexOf("type"), fields.indexOf("name")];
  let count = 0;
  // `nodes` is one flat list of numbers with a fixed count per object: with 7 fields, the second
  // object starts at index 7. Type and name are indexes into `types` and `strings`. Class names
  // that merely end in Subscriber count as well.
  for (let node = 0; node < nodes.length; node += fields.length)
    if (types[nodes[node + type]] === "object" && /Subscriber$/.test(strings[nodes[node + name]])) count++;
  return count;
}

/** Measures the memory with the consultation sheet, the largest page. */
export async function measureMemory(phone: Phone): Promise<Measured> {
  await phone.open();
  // the first visits fill caches, so they aren't measured
  await openAndLeaveSheet(phone, 3);
  const before = { heap: await heapSize(phone), open: await subscriptions(phone) };
  await openAndLeaveSheet(phone, rounds);
  return {
    heapGrowth: (await heapSize(phone)) - before.heap,
    openSubscriptions: (await subscriptions(phone)) - before.open,
  };
}
