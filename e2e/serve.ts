/*
 * Starts one server before the tests and hands its address, the password and the SMS file to them.
 * The function it returns ends the server again.
 */
import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TestProject } from "vitest/node";
import { startServer } from "../service/server";

/**
 * Gives the provided values their types; the keys must match those provided below.
 */
declare module "vitest" {
  interface ProvidedContext {
    address: string;
    password: string;
    /** file with a line for each SMS that was sent */
    messages: string;
  }
}

/** One built system for all system tests. */
export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  const examplePassword = "clinic-2026";
  const folder = mkdtempSync(join(tmpdir(), "clinic-"));
  const messages = join(folder, "messages");
  // The file comes into being with the first SMS.
  const sendSms = (mobile: string, text: string) => appendFileSync(messages, `${mobile} ${text}\n`);
  const server = await startServer({ examplePassword, sendSms, log: () => {} });
  project.provide("address", server.address);
  project.provide("password", examplePassword);
  project.provide("messages", messages);
  // The server stops first, because it may still write to the folder.
  return async () => {
    await server.close();
    rmSync(folder, { recursive: true });
  };
}
