/*
 * Draws the client's panel of keys above whatever the system's keyboard covers and closes a loop
 * with the shared keyboard state: the panel's measured size goes in, the covered height and the
 * need for a strip come back.
 */
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import { keyboard, STRIP_HEIGHT } from "./keyboard-dock-state";
import "./keyboard-dock.css";

export function KeyboardDock({ children }: { children?: ReactNode }): ReactNode {
  // Only this inner div is measured: with the strip inside, its 40 pixels would count as a drawn
  // panel and the strip would vanish again.
  const content = useRef<HTMLDivElement>(null);
  const { covered, strip } = useSyncExternalStore(keyboard.subscribe, () => keyboard.state);
  useLayoutEffect(() => keyboard.watchDock(content.current!), []);

  return (
    <div className="host-dock" style={{ bottom: covered }} onMouseDown={keepFocus}>
      <div ref={content}>{children}</div>
      {strip && (
        <button
          type="button"
          className="host-dock-strip"
          style={{ height: STRIP_HEIGHT }}
          aria-label="收起键盘"
          onClick={() => (document.activeElement as HTMLElement | null)?.blur()}
        >
          <svg width="20" height="20" viewBox="0 0 20 20" aria-hidden="true">
            <path d="M4 7.5l6 6 6-6" fill="none" stroke="currentColor" strokeWidth="1.5" strokeLinecap="round" />
          </svg>
        </button>
      )}
    </div>
  );
}

/** Keeps the focus in the text input while keys are pressed. Only an input inside the panel may take it. */
function keepFocus(event: MouseEvent): void {
  if (!(event.target as Element).closest("input, textarea")) event.preventDefault();
}
