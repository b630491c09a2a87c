import type { HostAnimationOptions } from "@host";

/** Animations that draw attention to a view. */
export enum AttentionType {
  flash = "flash",
  pulse = "pulse",
  shakeX = "shakeX",
  shakeY = "shakeY",
  /** like `shakeX`, with a slight turn */
  headShake = "headShake",
  heartBeat = "heartBeat",
  swing = "swing",
  wobble = "wobble",
}

const beats = (startValue: number, repeatCount: number, duration: number): HostAnimationOptions => ({
  startValue,
  toValue: 1,
  duration,
  repeatCount,
  timingFunction: "ease-in-out",
});

/** The host has no key frames. A curve that overshoots its end moves the view to the other side and back. */
const swings = (startValue: number, repeatCount: number, duration: number): HostAnimationOptions => ({
  startValue,
  toValue: 0,
  duration,
  repeatCount,
  timingFunction: "cubic-bezier(0.3, 3.5, 0.7, 1)",
});

const animations: Record<AttentionType, Record<string, HostAnimationOptions>> = {
  flash: { opacity: beats(0, 2, 400) },
  pulse: { scale: beats(1.1, 1, 600) },
  shakeX: { translateX: swings(8, 4, 160) },
  shakeY: { translateY: swings(8, 4, 160) },
  headShake: { translateX: swings(6, 3, 220), rotate: swings(3, 3, 220) },
  heartBeat: { scale: beats(1.3, 2, 350) },
  swing: { rotate: swings(12, 2, 400) },
  wobble: { translateX: swings(16, 2, 400), rotate: swings(5, 2, 400) },
};

/** Pass the result to `animation` of `KivMotion`. Each animation leaves the view as it was. */
export const attentionAnimation = (type: AttentionType): Record<string, HostAnimationOptions> => animations[type];
