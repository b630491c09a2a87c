import { type RefObject, useLayoutEffect, useRef } from "react";

/** more rows are asked for when the end is this close, as a share of the view's height */
const AHEAD = 0.5;

interface Props {
  numberOfRows: number;
  onEndReached?: (() => void) | undefined;
}

/**
 * Reports when a list's end comes into view: once each time, and again if it is still in view after rows were added.
 * The loss of a single row (the one that says "loading") is ignored, because a list that fails to load would otherwise
 * ask endlessly. Answers a function that checks again, for when the sizes of new rows are known.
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
    // if more than the loading row has gone, it is a new list that starts at its first page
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
