import { afterEach, beforeEach, vi } from "vitest";
import { type RunningServer, startServer } from "../service/server";
import { examplePeople, type PersonKey } from "../service/world/people/example-people";

export const password = "clinic-2026";

/** The built system. Each test gets a new one with the original example data. */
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

/** Waits for an SMS to the person and returns its code. */
export const smsCode = (person: PersonKey): Promise<string> =>
  vi.waitFor(() => /验证码 (\d+)/.exec(latestSms.get(examplePeople[person].mobile)!)![1]!);
