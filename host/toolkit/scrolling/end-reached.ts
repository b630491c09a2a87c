import { type RefObject, useLayoutEffect, useRef } from "react";

/** so much of the view's height before the end, and more rows are asked for */
const AHEAD = 0.5;

interface Props {
  numberOfRows: number;
  onEndReached?: (() => void) | undefined;
}

/**
 * Tells when a list's end comes into view: once for each arrival, and again when rows were added and the end is still in
 * view. A single row that went away counts for nothing, or a list that fails to load more would ask for ever.
 * The answer looks again, once the sizes of new rows are known.
 */
export function useEndReached(
  props: Props,
  list: RefObject<HTMLElement | null>,
  distanceToEnd: (list: HTMLElement) => number,
): () => void {
  const latest = useRef(props);
  latest.current = props;
  const watch = useRef({ inView: false, rowsTold: 0, timer: undefined as ReturnType<typeof setTimeout> | undefined });

  const check = () => {
    const state = watch.current;
    const { numberOfRows, onEndReached } = latest.current;
    const height = list.current?.clientHeight;
    // more went than the one row that said "loading": a new list, which begins at its first page
    if (numberOfRows < state.rowsTold - 1) state.rowsTold = 0;
    if (!height || !numberOfRows) return;
    const arrives = !state.inView;
    state.inView = distanceToEnd(list.current!) <= height * AHEAD;
    if (!state.inView || (!arrives && numberOfRows <= state.rowsTold)) return;
    state.rowsTold = numberOfRows;
    onEndReached?.();
  };
  const checkSoon = () => {
    clearTimeout(watch.current.timer);
    watch.current.timer = setTimeout(check, 50);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: `check` reads nothing but refs
  useLayoutEffect(() => {
    const element = list.current!;
    element.addEventListener("scroll", check, { passive: true });
    return () => {
      element.removeEventListener("scroll", check);
      clearTimeout(watch.current.timer);
    };
  }, [list]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new number of rows is the reason to look
  useLayoutEffect(checkSoon, [props.numberOfRows]);
  return checkSoon;
}
