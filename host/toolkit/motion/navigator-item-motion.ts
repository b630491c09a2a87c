/*
 * Plays the opening and closing animations of a route with the browser's animation API. Both
 * directions first settle the kind of transition, then ask for the keyframe in which the content
 * is away: entering runs from it to the resting state, leaving runs towards it and holds it.
 * Leaving also answers how long the caller must keep the route on the page.
 */
import type { NavigatorItemProps } from "../face";

type Transition = NonNullable<NavigatorItemProps["transition"]>;

const FADE = 140;
const curve = "cubic-bezier(0.2, 0, 0, 1)";

const times: Record<Transition, { enter: number; leave: number }> = {
  none: { enter: 0, leave: 0 },
  fade: { enter: FADE, leave: FADE },
  ordinary: { enter: 240, leave: 240 },
  fromBottom: { enter: 240, leave: 180 },
  fromTop: { enter: 240, leave: 180 },
  stay: { enter: 0, leave: 240 },
};

/**
 * Its `matches` is read at each transition, so a changed setting applies from the next one on.
 */
const reduced = matchMedia("(prefers-reduced-motion: reduce)");

const stands = (transition: Transition) => transition === "none" || transition === "stay";
/**
 * Transitions that move nothing keep their own times, and the others become a fade of 140 ms.
 */
const wanted = (transition: Transition) => (reduced.matches && !stands(transition) ? "fade" : transition);

export function enter(content: HTMLElement, mask: HTMLElement | null, transition: Transition): void {
  const kind = wanted(transition);
  const away = awayFrom(content, kind);
  // Each property that is away needs its resting counterpart: opacity 0 leads to 1, and a
  // transform leads to "none". An empty keyframe stays empty.
  const here = Object.fromEntries(Object.keys(away).map((name) => [name, name === "opacity" ? 1 : "none"]));
  content.animate([away, here], { duration: times[kind].enter, easing: curve });
  mask?.animate({ opacity: [0, 1] }, { duration: FADE, easing: curve });
}

/** Starts the animation of a route that closes, and answers its duration. */
export function leave(content: HTMLElement, mask: HTMLElement | null, transition: Transition): number {
  const kind = wanted(transition);
  const duration = times[kind].leave;
  // without a start value it continues from the current position, even if the opening animation is still running
  content.animate([awayFrom(content, kind)], { duration, easing: curve, fill: "forwards" });
  mask?.animate({ opacity: 0 }, { duration: FADE, easing: curve, fill: "forwards" });
  // The mask needs its 140 ms even if the content takes none, or it would vanish in the middle of
  // its fade. With 180 ms for the content, the 180 stand.
  return mask ? Math.max(duration, FADE) : duration;
}

function awayFrom(content: HTMLElement, transition: Transition): Keyframe {
  if (transition === "fade") return { opacity: 0 };
  if (transition === "ordinary") return { transform: "translateX(100%)" };
  if (stands(transition)) return {};
  // a sheet moves by its own height, which may be much less than the layer's
  const { offsetHeight } = content;
  // Children without height show nothing, but their position could still shift the edges computed
  // below.
  const children = ([...content.children] as HTMLElement[]).filter((child) => child.offsetHeight);
  if (!children.length) return { transform: `translateY(${transition === "fromTop" ? "-" : ""}100%)` };
  const top = Math.min(...children.map((child) => child.offsetTop));
  const bottom = Math.max(...children.map((child) => child.offsetTop + child.offsetHeight));
  // In a content 844 high, a sheet of 200 at the bottom has its top at 644 and moves by 844 - 644
  // = 200. One of 200 at the top moves by -200.
  return { transform: `translateY(${transition === "fromTop" ? -bottom : offsetHeight - top}px)` };
}
