import type { Scroller } from "./scroller";

interface Member {
  scroller: Scroller;
  /** the offset that the group gave it; its own scroll event then says nothing new */
  given: string;
}

const groups = new Map<string, Set<Member>>();

const offsetOf = ({ element }: Scroller) => `${element.scrollLeft},${element.scrollTop}`;

function follow(member: Member, { element }: Scroller): void {
  if (offsetOf(member.scroller) === `${element.scrollLeft},${element.scrollTop}`) return;
  member.scroller.scrollTo(element.scrollLeft, element.scrollTop);
  member.given = offsetOf(member.scroller);
}

/** Scroll views of one name share their offset; a newcomer takes over that of the others. */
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
