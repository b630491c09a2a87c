/*
 * Runs the operator on one subject with replies that the test settles by hand, so it decides which
 * search ends first. One subscription lasts through all steps, which shows that a failed search
 * doesn't end the stream.
 */
import { Subject } from "rxjs";
import { expect, test, vi } from "vitest";
import { Completer } from "@/common-base-module/async";
import { Toast } from "../toast/toast";
import { searchScans } from "./scan-search";

test("only the latest scan is answered, an empty one finds nothing, and after a failure one can scan again", async () => {
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(true);
  const searches = new Map<string, Completer<string>>();
  const search = vi.fn(({ keyword }: { keyword: string }) => {
    const reply = new Completer<string>();
    searches.set(keyword, reply);
    return reply.promise;
  });
  const codes = new Subject<string>();
  const replies: unknown[] = [];
  codes.pipe(searchScans(search)).subscribe((reply) => replies.push(reply));

  codes.next("1");
  codes.next("2");
  // The newer search is answered first. "first" arrives later and must be dropped, as `switchMap`
  // has already left that search.
  searches.get("2")!.resolve("second");
  searches.get("1")!.resolve("first");
  await vi.waitFor(() => expect(replies).toEqual(["second"]));

  codes.next("3");
  searches.get("3")!.reject(new Error("offline"));
  await vi.waitFor(() => expect(toast).toHaveBeenCalledOnce());
  // An empty code is answered synchronously and without a search, so the count stays at 3.
  codes.next("");
  expect(replies).toEqual(["second", undefined]);
  expect(search).toHaveBeenCalledTimes(3);
});
