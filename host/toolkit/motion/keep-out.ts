/**
 * Keeps the user's keyboard out of a covered page until the returned function is called. An input that has the focus
 * keeps it until it leaves, for example below a sign that something loads.
 */
export function keepOut(page: HTMLElement): () => void {
  const lock = () => {
    page.inert = true;
  };
  if (!page.contains(document.activeElement)) lock();
  page.addEventListener("focusout", lock);
  return () => {
    page.removeEventListener("focusout", lock);
    page.inert = false;
  };
}

/** Lets the client itself give the focus to an element of a covered page. */
export function letIn(element: HTMLElement): void {
  const page = element.closest<HTMLElement>("[inert]");
  if (page) page.inert = false;
}
