/*
 * Tests `PagedList` against a fake service, an array that `listOf` cuts into pages. The tests
 * change that array, hold back a reply or let one fail, then compare the list's rows and state
 * with what is expected, and partly also the offsets and limits it asked for.
 */
import { Subject } from "rxjs";
import { expect, test, vi } from "vitest";
import { PagedList } from "./paged-list";

const rowsOf = (ids: number[]) => ids.map((id) => ({ id: String(id) }));

/** A list of the rows `all`, whose replies arrive when the test says so. */
function listOf(all: number[]) {
  const query = vi.fn(async (offset: number, limit: number) => ({
    rows: rowsOf(all.slice(offset, offset + limit)),
    totalCount: all.length,
  }));
  const list = new PagedList(query, () => {});
  return { list, query, asked: () => query.mock.calls.map(([offset, limit]) => [offset, limit]) };
}

test("pages load one at a time; a new row on the service doubles none, and a reload brings as many rows as there were", async () => {
  const all = Array.from({ length: 45 }, (_, index) => index);
  const { list, asked } = listOf(all);
  await list.reload();
  all.unshift(-1);
  await Promise.all([list.loadMore(), list.loadMore()]);
  // Positions 20 to 39 of the changed array hold 19 to 38; 19 is on the list already, so 20 + 19 =
  // 39 rows remain.
  expect(list.rows).toEqual(rowsOf(Array.from({ length: 39 }, (_, index) => index)));
  await list.reload();
  expect(asked()).toEqual([
    [0, 20],
    [20, 20],
    [0, 40],
  ]);
  // The list now holds 40 of 46 rows: the first call brings the last 6, and the second asks for
  // nothing because `hasMore` is false.
  await list.loadMore();
  await list.loadMore();
  expect([list.rows.length, list.hasMore, asked().length]).toEqual([46, false, 4]);
});

test("an overtaken answer is dropped; a failure shows only if the user has asked for the load", async () => {
  const { list, query } = listOf([1, 2]);
  let answerLate!: () => void;
  query.mockImplementationOnce(
    () => new Promise((resolve) => (answerLate = () => resolve({ rows: rowsOf([9]), totalCount: 1 }))),
  );
  // `reload` calls `query` at once and so takes the held-back reply; the rejection queued next
  // goes to `restart`.
  const late = list.reload();
  query.mockRejectedValueOnce("offline");
  await list.restart();
  answerLate();
  await late;
  expect(list).toMatchObject({ rows: [], error: "offline", loading: false });

  await list.reload();
  expect(list).toMatchObject({ rows: rowsOf([1, 2]), error: undefined });
  const changes = new Subject<void>();
  const following = list.follow(changes);
  query.mockRejectedValueOnce("offline");
  changes.next();
  await vi.waitFor(() => expect(query).toHaveBeenCalledTimes(4));
  // A refresh leaves `loading` false, so its failure touches neither the rows nor `error`.
  expect(list).toMatchObject({ rows: rowsOf([1, 2]), error: undefined });
  following.unsubscribe();
});

test("without a total count, a page that isn't full is the last", async () => {
  const all = Array.from({ length: 25 }, (_, index) => index);
  const query = async (offset: number, limit: number) => ({
    rows: rowsOf(all.slice(offset, offset + limit)),
    totalCount: undefined,
  });
  const list = new PagedList(query, () => {});
  await list.reload();
  expect(list.hasMore).toBe(true);
  // This asks for 20 rows and gets 5, which ends the list.
  await list.loadMore();
  expect([list.rows.length, list.hasMore]).toEqual([25, false]);
});
