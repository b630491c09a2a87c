import type { Scroller } from "./scroller";

interface Member {
  scroller: Scroller;
  /** the offset that the group has set here; the scroll event that follows is ignored */
  given: string;
}

const groups = new Map<string, Set<Member>>();

const offsetOf = ({ element }: Scroller) => `${element.scrollLeft},${element.scrollTop}`;

function follow(member: Member, { element }: Scroller): void {
  if (offsetOf(member.scroller) === `${element.scrollLeft},${element.scrollTop}`) return;
  member.scroller.scrollTo(element.scrollLeft, element.scrollTop);
  member.given = offsetOf(member.scroller);
}

/** Makes scroll views with the same name scroll together. A new one takes over the offset of the others. */
export function joinSyncGroup(name: string, scroller: Scroller): () => void {
  const group = groups.get(name) ?? new Set();
  const member: Member = { scroller, given: "" };
  const [first] = group;
  if (first) follow(member, first.scroller);
  groups.set(name, group.add(member));

  const lead = () => {
    if (offsetOf(scroller) === member.given) return;
    member.given = "";
    for (const other of group) if (other !== member) follow(other, scroller);
  };
  scroller.element.addEventListener("scroll", lead, { passive: true });
  return () => {
    scroller.element.removeEventListener("scroll", lead);
    group.delete(member);
    if (!group.size) groups.delete(name);
  };
}
