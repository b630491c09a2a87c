const covered = new Set<HTMLElement>();

/** Keeps the Tab key from leading into a covered page until the returned function is called. */
export function keepOut(page: HTMLElement): () => void {
  covered.add(page);
  return () => {
    covered.delete(page);
    page.inert = false;
  };
}

/** Lets the client itself give the focus to an element of a covered page. */
export function letIn(element: HTMLElement): void {
  const page = element.closest<HTMLElement>("[inert]");
  if (page) page.inert = false;
}

// Only now, because the browser styles all elements of an inert page anew, and phones have no such key.
addEventListener(
  "keydown",
  (event) => {
    if (event.key !== "Tab") return;
    for (const page of covered) {
      // the client may leave the focus there, for example below a sign that something loads
      if (page.contains(document.activeElement)) event.preventDefault();
      else page.inert = true;
    }
  },
  true,
);
