import type { Measured } from "./figures";
import type { Phone } from "./phone";

const rounds = 20;

async function openAndLeave(phone: Phone, times: number): Promise<void> {
  for (let round = 0; round < times; round++) {
    await phone.tap("长表单");
    await phone.text("完成").waitFor();
    await phone.tap("完成");
    await phone.text("完成").waitFor({ state: "detached" });
  }
}

async function heapSize(phone: Phone): Promise<number> {
  await phone.devtools.send("HeapProfiler.collectGarbage");
  const { usedSize } = await phone.devtools.send("Runtime.getHeapUsage");
  return usedSize / 1024 / 1024;
}

/** The subscriptions that are still reachable, whether or not anything comes over them. */
async function subscriptions(phone: Phone): Promise<number> {
  let text = "";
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
  for (let node = 0; node < nodes.length; node += fields.length)
    if (types[nodes[node + type]] === "object" && /Subscriber$/.test(strings[nodes[node + name]])) count++;
  return count;
}

export async function measureMemory(phone: Phone): Promise<Measured> {
  // the first visits fill caches that stay
  await openAndLeave(phone, 3);
  const before = { heap: await heapSize(phone), open: await subscriptions(phone) };
  await openAndLeave(phone, rounds);
  return {
    heapGrowth: (await heapSize(phone)) - before.heap,
    openSubscriptions: (await subscriptions(phone)) - before.open,
  };
}
