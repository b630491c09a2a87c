/*
 * Turns a stream of typed texts into a stream of search states. Each text yields an empty list at
 * once and, unless another follows within 200 ms, a second state with the result.
 */
import { type Observable, startWith, switchMap, timer } from "rxjs";
import type { GoodsInfo } from "@/data/goods/goods-info";

export interface GoodsSearchStatus {
  keyword: string;
  loading: boolean;
  error?: unknown;
  searchList: GoodsInfo[];
}

/** Searches when typing pauses. Only the latest text is searched for. */
export function searchAsTyped(
  keywords: Observable<string>,
  search: (keyword: string) => Promise<GoodsInfo[]>,
): Observable<GoodsSearchStatus> {
  // A failure becomes a state, because an error in the stream would end it and later texts would
  // find nothing. An empty text gives an empty list without a call of `search`.
  const load = async (keyword: string): Promise<GoodsSearchStatus> => {
    try {
      return { keyword, loading: false, searchList: keyword ? await search(keyword) : [] };
    } catch (error) {
      return { keyword, loading: false, error, searchList: [] };
    }
  };
  return keywords.pipe(
    switchMap((keyword) =>
      timer(200).pipe(
        switchMap(() => load(keyword)),
        startWith({ keyword, loading: keyword !== "", searchList: [] }),
      ),
    ),
  );
}
