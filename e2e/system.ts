import { afterEach, beforeEach, vi } from "vitest";
import { type RunningServer, startServer } from "../service/server";
import { examplePeople, type PersonKey } from "../service/world/people/example-people";

export const password = "clinic-2026";

/** The built system. Each test has one of its own, with the examples as they are at the start. */
export let system: RunningServer;
const latestSms = new Map<string, string>();

beforeEach(async () => {
  latestSms.clear();
  system = await startServer({
    examplePassword: password,
    sendSms: (mobile, text) => void latestSms.set(mobile, text),
    log: () => {},
  });
});
afterEach(() => system.close());

/** The code of the latest SMS to the person, once there is one. */
export const smsCode = (person: PersonKey): Promise<string> =>
  vi.waitFor(() => /验证码 (\d+)/.exec(latestSms.get(examplePeople[person].mobile)!)![1]!, 5000);
