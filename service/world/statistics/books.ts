import { fromDay, toDay } from "../../dates";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import type { Book, Entry } from "./book-entries";
import { pastBusiness } from "./example-business";
import { SheetEntries } from "./sheet-entries";

/** A missing day means no limit. */
export interface Scope {
  clinics: readonly Clinic[];
  firstDay?: string | undefined;
  lastDay?: string | undefined;
}

/**
 * Everything that has happened in the clinics: the entries from their sheets, and invented ones for earlier business
 * without sheets.
 */
export class Books {
  private readonly closed = new Map<Clinic, Book>();

  constructor(private readonly world: World) {}

  read<K extends keyof Book>(kind: K, { clinics, firstDay, lastDay }: Scope): Book[K][number][] {
    const [first, last] = [firstDay, lastDay].map((text) => {
      const date = fromDay(text);
      return date && toDay(date);
    });
    const isAsked = ({ day }: Entry) => (!first || day >= first) && (!last || day <= last);
    const books = clinics.flatMap((clinic): Book[] => [this.closedBook(clinic), new SheetEntries(this.world, clinic)]);
    return books.flatMap((book) => (book[kind] as Book[K][number][]).filter(isAsked));
  }

  private closedBook(clinic: Clinic): Book {
    const book = this.closed.get(clinic) ?? pastBusiness(this.world, clinic);
    this.closed.set(clinic, book);
    return book;
  }
}
