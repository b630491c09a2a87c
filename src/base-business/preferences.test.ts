/*
 * Checks how preference stores keep their values in JSON files on a simulated host. The earlier
 * tests open plain stores and play a restart by loading the same file into a new one. The later
 * ones use the shared stores for employee, clinic and chain, which follow the session: a sign-in
 * replaces the session's fields and then reloads them. The last test applies the same sign-ins to
 * the draft folders.
 */
import { answerCall, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { PathUtils } from "./path-utils";
import {
  chainSharedPreferences,
  clinicSharedPreferences,
  employeeSharedPreferences,
  loadScopedPreferences,
  SharedPreferences,
} from "./preferences";
import { session } from "./session";

/**
 * Without arguments this signs everybody out. Clinics share the chain "chain" unless a test names
 * another, and the session must be complete before the stores are loaded for it.
 */
const signIn = async (employeeId?: string, clinicId?: string, chainId = "chain") => {
  session.employee = employeeId ? { id: employeeId } : undefined;
  session.clinic = clinicId ? { clinicId, chainId } : undefined;
  await loadScopedPreferences();
};

const opened = async () => {
  const store = new SharedPreferences();
  await store.load();
  return store;
};

beforeEach(async () => {
  resetHost();
  await signIn();
});

test("values keep their type over a restart, whether committed or not", async () => {
  const store = await opened();
  // Zero, and false below, would get lost if a store took falsy values for missing ones.
  store.setInt("theme", 0);
  store.setBool("debug", false);
  store.setObject("filter", { from: "2024-03-05", ids: [1, 2] });
  store.setString("token", "gone soon");
  store.setString("token", undefined);

  // Nothing was committed, so the setters alone must have brought the values to the file.
  const restarted = await opened();
  expect(restarted.getInt("theme")).toBe(0);
  expect(restarted.getBool("debug")).toBe(false);
  expect(restarted.getObject("filter")).toEqual({ from: "2024-03-05", ids: [1, 2] });
  expect(restarted.getString("token")).toBeUndefined();
  expect(restarted.getInt("never set")).toBeUndefined();

  restarted.clear();
  await restarted.commit();
  expect(JSON.parse(await FileUtils.readAsString(await FileUtils.getSharedPreferencesFile()))).toEqual({});
});

test("changes made during a slow write reach the file, and a failed write is repeated", async () => {
  const store = await opened();
  const written: string[] = [];
  // Each write uses up one answer: the first takes 20 ms, the second fails, later ones pass at
  // once. A failed write never gets as far as the list of written texts.
  const answers = [() => new Promise((done) => setTimeout(done, 20)), () => Promise.reject(new Error("disk full"))];
  answerCall("Files", "writeText", async ({ text }: any) => {
    await answers.shift()?.();
    written.push(text);
  });

  store.setInt("count", 1);
  // Lets the first write start with count 1, so that the next two changes fall into it.
  await Promise.resolve();
  store.setInt("count", 2);
  store.setInt("count", 3);
  await expect(store.commit()).rejects.toThrow("disk full");
  await store.commit();
  // The first write carried 1, the failed one is absent, and the repeated one carried 3. The value
  // 2 was overtaken before a write could take it.
  expect(written.map((text) => JSON.parse(text).count)).toEqual([1, 3]);
});

test("a damaged file doesn't stop the start", async () => {
  await FileUtils.writeAsString(await FileUtils.getSharedPreferencesFile(), '{"theme":1');
  const store = await opened();
  expect(store.getInt("theme")).toBeUndefined();
  // The store must stay writable after the failed parse, and its next write replaces the damaged
  // text.
  store.setInt("theme", 2);
  expect((await opened()).getInt("theme")).toBe(2);
});

test("when a file can't be read for a moment, the next change doesn't overwrite its values", async () => {
  const path = "/documents/employee/preferences.data";
  await FileUtils.writeAsString(path, '{"kept":1}');
  class Store extends SharedPreferences {
    override async getSharedPreferencesFile() {
      return path;
    }
  }
  const store = new Store();
  answerCall("Files", "readText", () => Promise.reject(new Error("busy")));
  // Loading doesn't reject although the read fails; the error surfaces at the commit below, since
  // writing without knowing the old values would lose "kept".
  await store.load();
  store.setInt("new", 2);
  await expect(store.commit()).rejects.toThrow("busy");
  answerCall("Files", "readText", async () => '{"kept":1}');
  store.setInt("newer", 3);
  await store.commit();
  // "kept" comes from the late read, "new" from the time when the file was unreadable: the read
  // must add to the pending changes, not replace them.
  expect(["kept", "new", "newer"].map((key) => store.getInt(key))).toEqual([1, 2, 3]);
});

test("employees, clinics and chains keep their settings apart", async () => {
  await signIn("lin", "riverside");
  employeeSharedPreferences.setString("font", "large");
  clinicSharedPreferences.setString("printer", "lin's");
  chainSharedPreferences.setString("search", "shared");
  // not committed: the value must still be stored for the clinic where it was set
  await signIn("lin", "lakeside");
  // Only the clinic differs from the first sign-in, so only the clinic's store may come up empty.
  expect(clinicSharedPreferences.getString("printer")).toBeUndefined();
  expect(employeeSharedPreferences.getString("font")).toBe("large");
  expect(chainSharedPreferences.getString("search")).toBe("shared");

  // Another employee in the same clinic: the clinic's settings too are kept for each employee
  // separately.
  await signIn("su", "riverside");
  expect(clinicSharedPreferences.getString("printer")).toBeUndefined();
  expect(employeeSharedPreferences.getString("font")).toBeUndefined();

  await signIn("lin", "riverside");
  expect(clinicSharedPreferences.getString("printer")).toBe("lin's");
});

test("in the head office, whose id is the chain's, neither store overwrites the other", async () => {
  // The clinic's id equals the default chain id here, so both stores write to one file.
  await signIn("shen", "chain");
  clinicSharedPreferences.setInt("clinic", 1);
  chainSharedPreferences.setInt("chain", 2);
  // Both commits run at once; a store that wrote just its own values would drop the other's key.
  await Promise.all([clinicSharedPreferences.commit(), chainSharedPreferences.commit()]);
  const stored = await FileUtils.readAsString((await chainSharedPreferences.getSharedPreferencesFile())!);
  expect(JSON.parse(stored)).toEqual({ clinic: 1, chain: 2 });
});

test("clearing the stores while nobody is signed in leaves everybody's settings alone", async () => {
  await signIn("lin", "riverside");
  clinicSharedPreferences.setString("printer", "lin's");
  await signIn();
  // The store must no longer point at the file of the employee who has just left, or this would
  // empty it.
  clinicSharedPreferences.clear();
  await clinicSharedPreferences.commit();
  await signIn("lin", "riverside");
  expect(clinicSharedPreferences.getString("printer")).toBe("lin's");
});

test("drafts have a folder for each employee and clinic or chain, and none while nobody is signed in", async () => {
  await signIn("lin", "riverside");
  const root = `${await FileUtils.getDocPath()}/lin`;
  expect(await PathUtils.getOutpatientDir()).toBe(`${root}/riverside/outpatient`);
  // The first false leaves the folder uncreated, as checked below; the second chooses the chain as
  // its parent.
  expect(await PathUtils.getOutpatientDir(false, false)).toBe(`${root}/chain/outpatient`);
  expect(await FileUtils.fileExists(`${root}/riverside/outpatient`)).toBe(true);
  expect(await FileUtils.fileExists(`${root}/chain/outpatient`)).toBe(false);
  await signIn();
  await expect(PathUtils.getInventoryDir()).rejects.toThrow();
});
