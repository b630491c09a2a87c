/*
 * Keeps unfinished order requests in memory, by id, and hands them out per clinic. Changing and
 * removing both go through `find`, so a clinic can reach only its own drafts. The request is
 * stored as a whole, and `lastModified` serves to notice that two people edit the same draft.
 */
import { InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import type { Session } from "../people/sessions";
import type { World } from "../world";

export interface OrderDraft {
  id: string;
  clinicId: string;
  createdUserId: string;
  created: Date;
  lastModified: Date;
  /** as the client sent it, not checked yet */
  request: Json;
}

/** Drafts of orders, which colleagues can finish. Each kind of order has its own subclass and store. */
export abstract class OrderDrafts {
  private readonly drafts = new Map<string, OrderDraft>();

  constructor(private readonly world: World) {}

  /** The drafts of a clinic, the last changed first. */
  of(clinicId: string): OrderDraft[] {
    return [...this.drafts.values()]
      .filter((draft) => draft.clinicId === clinicId)
      .sort((a, b) => b.lastModified.getTime() - a.lastModified.getTime());
  }

  find(clinicId: string, id: unknown): OrderDraft {
    const draft = this.drafts.get(String(id));
    // A missing draft gives undefined here, so an unknown id and another clinic's draft end in the
    // same error.
    if (draft?.clinicId !== clinicId)
      throw new ServiceError(404, "草稿已被删除或已提交", InventoryApiErrorCode.deleted);
    return draft;
  }

  add({ clinic, employee }: Pick<Session, "clinic" | "employee">, request: Json): OrderDraft {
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

  change(clinicId: string, id: string, request: Json): OrderDraft {
    const draft = this.find(clinicId, id);
    const { lastModified, lastModifiedDate = lastModified, forceSubmit } = request;
    // If a client read the draft at 10:00 and a colleague saved it at 10:05, the change is refused
    // until it is sent again with `forceSubmit`.
    if (lastModifiedDate && !forceSubmit && new Date(lastModifiedDate) < draft.lastModified)
      throw new ServiceError(400, "草稿已被他人修改，是否覆盖？", InventoryApiErrorCode.saved);
    // Replaces the old request entirely, without merging, and keeps id, creator and creation time.
    return Object.assign(draft, { request, lastModified: this.world.now() });
  }

  remove(clinicId: string, id: string): OrderDraft {
    const draft = this.find(clinicId, id);
    this.drafts.delete(id);
    return draft;
  }
}
