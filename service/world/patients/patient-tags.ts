/*
 * Defines the patient tags and tells which of them the example patients have.
 */
import type { Patient } from "./patients";

/** The tags that the front desk can give patients, in groups. */
export const patientTagGroups = [
  {
    id: "tags-health",
    name: "健康关注",
    tags: [
      { id: "tag-chronic", name: "慢病管理" },
      { id: "tag-allergic", name: "过敏体质" },
      { id: "tag-pregnant", name: "孕产妇" },
    ],
  },
  {
    id: "tags-service",
    name: "服务提醒",
    tags: [
      { id: "tag-escort", name: "需陪同" },
      { id: "tag-follow-up", name: "重点随访" },
    ],
  },
];

/**
 * By patient id. The tag ids must occur in `patientTagGroups`, since nothing checks them.
 */
const tagsOfExamples: Record<string, string[] | undefined> = {
  "patient-sun": ["tag-chronic", "tag-follow-up"],
  "patient-li": ["tag-allergic"],
  "patient-wang": ["tag-allergic", "tag-escort"],
  "patient-wu": ["tag-chronic", "tag-escort"],
  "patient-xu": ["tag-pregnant"],
};

/**
 * Returns ids without names, such as `{ tagId: "tag-allergic" }` for "patient-li", and an empty
 * list for patients without an entry.
 */
export const tagsOf = ({ id }: Patient) => (tagsOfExamples[id] ?? []).map((tagId) => ({ tagId }));
