/*
 * Keeps unfinished stock-in orders in memory, each belonging to one clinic. Changing and removing
 * go through the same lookup as reading, so a draft can't be reached with another clinic's id.
 */
import { InventoryApiErrorCode } from "../../src/inventory/data/inventory-codes";
import { type Json, ServiceError } from "../http";
import { newId } from "../ids";
import type { Session } from "./sessions";
import type { World } from "./world";

export interface StockInDraft {
  id: string;
  clinicId: string;
  createdUserId: string;
  created: Date;
  lastModified: Date;
  /** as the client sent it: nothing has to be right yet */
  request: Json;
}

/** Stock-in orders that colleagues may finish. */
export class StockInDrafts {
  private readonly drafts = new Map<string, StockInDraft>();

  constructor(private readonly world: World) {}

  /** Last changed first. */
  of(clinicId: string): StockInDraft[] {
    // Filtering creates a new array, so sorting doesn't disturb the map.
    return [...this.drafts.values()]
      .filter((draft) => draft.clinicId === clinicId)
      .sort((a, b) => b.lastModified.getTime() - a.lastModified.getTime());
  }

  find(clinicId: string, id: unknown): StockInDraft {
    const draft = this.drafts.get(String(id));
    // One test covers both a missing draft and one of another clinic, so the caller gets the same
    // 404 for either.
    if (draft?.clinicId !== clinicId)
      throw new ServiceError(404, "草稿已被删除或已提交", InventoryApiErrorCode.deleted);
    return draft;
  }

  add({ clinic, employee }: Session, request: Json): StockInDraft {
    const now = this.world.now();
    const draft = {
      id: newId(),
      clinicId: clinic.clinicId,
      createdUserId: employee.id,
      created: now,
      lastModified: now,
      request,
    };
    this.drafts.set(draft.id, draft);
    return draft;
  }

  /**
   * Replaces the whole request instead of merging it. The stored object itself is changed, so
   * references to it see the new content, while id, author and creation date stay.
   */
  change(clinicId: string, id: string, request: Json): StockInDraft {
    const draft = this.find(clinicId, id);
    return Object.assign(draft, { request, lastModified: this.world.now() });
  }

  /**
   * Returns the removed draft, so that the caller can still use its content.
   */
  remove(clinicId: string, id: string): StockInDraft {
    const draft = this.find(clinicId, id);
    this.drafts.delete(id);
    return draft;
  }
}
