/*
 * Lets employees find, read, save and apply templates for consultation sheets, which lie in
 * folders. Folders and templates are nodes of one store, and a node without content is a folder.
 * Requests name a type and mostly a category, which `typeOf` and `categoryOf` check before the
 * store is asked. Lists are built by `entry` and the tree functions, while `template` gives the
 * full content with current prices. Reads go through what is visible to the signed-in member.
 */
import {
  OutpatientTemplateType,
  PrescriptionTemplateType,
} from "../../../src/outpatient/data/reference/template-codes";
import {
  area,
  body,
  found,
  type Json,
  ok,
  page,
  requiredText,
  requireMembers,
  type ServiceContext,
  ServiceError,
} from "../../http";
import { matches } from "../../pinyin";
import { goodsIdOf, orderedForms } from "../../world/consultation/consultation-forms";
import { exampleAdvice } from "../../world/consultation/example-templates";
import { type TemplateNode, Templates } from "../../world/consultation/templates";
import { Catalogue } from "../../world/goods/goods";
import type { World } from "../../world/world";
import { ConsultationRecords } from "./consultation-records";

/** Templates for consultation sheets. Hospitals get the same catalogue in another format. */
export function templates(world: World) {
  const store = world.store(Templates);
  const records = new ConsultationRecords(world);

  /** The part and the level of the catalogue that a request names. */
  const catalogueOf = (c: ServiceContext, typeName: string | undefined) => {
    const type = typeOf(typeName);
    // An empty category counts as absent, too, and means the personal templates.
    const category = categoryOf(c.req.query("category") || PrescriptionTemplateType.personal);
    // Nodes at the top have no parent, and `inOrder` compares strictly. An empty text has to
    // become undefined here, or the top level would come out empty.
    const parentId = c.req.query("parentId") || undefined;
    const nodes = store.visibleTo(c.var.session.member, type).filter((node) => node.category === category);
    // `nodes` holds the whole category and not just the level, because the children of the level's
    // folders are counted in it.
    return { type, category, parentId, nodes, level: inOrder(nodes, parentId) };
  };

  /** The templates that a member can use, filtered by owner and kind, the most used first. */
  const search = (c: ServiceContext, type: OutpatientTemplateType, owners: string[], subTypes: string[] = []) => {
    // An empty list lets everything pass. The codes come from the query as texts, so the node's
    // number is compared as text: "1" matches 1.
    const isWanted = (codes: string[], code: number | undefined) => codes.length === 0 || codes.includes(String(code));
    // Folders drop out because they have no content. Sorting is done on the filtered copy, so the
    // list from the store keeps its order.
    const all = store
      .visibleTo(c.var.session.member, type)
      .filter((node) => node.content && isWanted(owners, node.category) && isWanted(subTypes, node.subType))
      .filter((node) => matches(c.req.query("keyword"), node))
      .sort((a, b) => b.uses - a.uses);
    // Templates have no children to count, so `entry` gets an empty list.
    const { items, ...range } = page(c, all, 30);
    return { ...range, items: items.map((node) => entry(node, [])) };
  };

  // A template that the member may not see gives the same error as a deleted one. Without a type,
  // the id alone decides.
  const nodeOf = (c: ServiceContext, type?: OutpatientTemplateType) =>
    found(
      store.visibleTo(c.var.session.member, type).find(({ id }) => id === c.req.param("id")),
      "模板不存在或已被删除",
    );

  /** A template with the goods and prices of the employee's clinic. */
  const template = (c: ServiceContext, { id, name, category, content }: TemplateNode): Json => {
    const { clinicId } = c.var.session.clinic;
    // A folder has no content to show, so asking for it as a template is an error.
    const { detail, ...notes } = found(content, "这是一个目录");
    const current = records.withGoods(clinicId, detail);
    const catalogue = world.store(Catalogue);
    for (const line of orderedForms(current).flatMap(({ lines }) => lines)) {
      const goods = catalogue.find(goodsIdOf(line));
      // The price is that of a single unit in the line's own unit, whatever amount the template
      // orders. Lines whose goods aren't found are left alone.
      if (goods) line.unitPrice = catalogue.priceOf(clinicId, goods, { unit: line.unit, unitCount: 1 }).unitPrice;
    }
    return { id, name, category, ...notes, detail: current };
  };

  return area()
    .get("/outpatients/doctoradvice/templates", (c) =>
      ok(c, { list: exampleAdvice.map(([name, content], index) => ({ id: `advice-${index + 1}`, name, content })) }),
    )
    .get("/outpatients/prescriptions/templates", (c) => {
      requireMembers(c.req.query(), "type", "subType", "keyword", "offset", "limit");
      const { type, subType } = c.req.query();
      const { prescription } = OutpatientTemplateType;
      const { items, ...range } = search(c, prescription, codes(type), codes(subType));
      return ok(c, { ...range, list: items });
    })
    .get("/outpatients/templates/:type/catalogue/search", (c) => {
      requireMembers(c.req.query(), "keyword", "offset", "limit", "scope");
      const scope = categoryOf(c.req.query("scope"));
      const { items, ...range } = search(c, typeOf(c.req.param("type")), [String(scope)]);
      return ok(c, { ...range, rows: items });
    })
    .get("/outpatients/templates/:type/catalogue/folder-tree", (c) => {
      requireMembers(c.req.query(), "category");
      const { category, nodes } = catalogueOf(c, c.req.param("type"));
      // Templates are removed first, so the tree consists of folders only.
      const folders = nodes.filter(({ content }) => !content);
      return ok(c, { category, children: folderTree(folders) });
    })
    .get("/outpatients/templates/:type/catalogue/list", (c) => {
      const { category, parentId, nodes, level } = catalogueOf(c, c.req.param("type"));
      return ok(c, { category, parentId, catalogues: level.map((node) => catalogueItem(node, nodes)) });
    })
    .post("/outpatients/templates/:type", async (c) => {
      const { name, parentId, category, effect, majorDisease, detail = {} } = await body(c);
      const place = { type: typeOf(c.req.param("type")), category: categoryOf(category), parentId };
      // The content is an object even if the client sends no details, so what is saved here is a
      // template and never a folder.
      const content = { effect, majorDisease, detail };
      const saved = store.save(c.var.session.member, requiredText(name, "请输入模板名称"), place, content);
      return ok(c, template(c, saved));
    })
    .get("/outpatients/templates/:type/:id", (c) => ok(c, template(c, nodeOf(c, typeOf(c.req.param("type"))))))
    .put("/outpatients/templates/:type/:id/apply", (c) => {
      // `search` sorts by this counter.
      nodeOf(c, typeOf(c.req.param("type"))).uses++;
      return ok(c);
    })

    .get("/catalogue/folder-tree", (c) => {
      requireMembers(c.req.query(), "category", "type");
      const { type, category, nodes } = catalogueOf(c, c.req.query("type"));
      return ok(c, { type, category, isFolder: 1, children: tree(nodes) });
    })
    .get("/catalogue/list", (c) => {
      const { type, category, parentId, nodes, level } = catalogueOf(c, c.req.query("type"));
      return ok(c, { id: parentId, type, category, isFolder: 1, children: level.map((node) => entry(node, nodes)) });
    })
    .get("/catalogue/:id", (c) => {
      const node = nodeOf(c);
      // The children are looked for among nodes of the same type, since this route doesn't name a
      // type itself.
      const siblings = store.visibleTo(c.var.session.member, node.type);
      // A folder gets no `file`, as spreading its missing content adds nothing.
      return ok(c, { ...entry(node, siblings), ...(node.content && { file: template(c, node) }) });
    })
    .post("/catalogue", async (c) => {
      const { name, parentId, type, category, isFolder, file } = await body(c);
      const place = { type: typeOf(type), category: categoryOf(category), parentId };
      // Missing content is what marks a folder. A template sent without a file therefore gets
      // empty details instead of undefined.
      const content = isFolder ? undefined : { ...notesOf(file ?? {}), detail: file?.detail ?? {} };
      const saved = store.save(c.var.session.member, requiredText(name, "请输入模板名称"), place, content);
      return ok(c, entry(saved, []));
    });
}

/**
 * "1,2" gives two codes. An empty text must give an empty list, which means no filter; splitting
 * it would give one empty code that matches no category.
 */
const codes = (list: string | undefined) => (list ? list.split(",") : []);

function typeOf(name: string | undefined): OutpatientTemplateType {
  return found(
    Object.values(OutpatientTemplateType).find((type) => type === name),
    "模板类型不存在",
  );
}

/**
 * Bodies may carry numbers and queries carry texts, so both sides are compared as text and the
 * known code is returned. The check is for undefined because a code of 0 would be falsy.
 */
function categoryOf(code: unknown): PrescriptionTemplateType {
  const known = PrescriptionTemplateType.all.find((category) => String(category) === String(code));
  if (known === undefined) throw new ServiceError(400, "模板分类不正确");
  return known;
}

/**
 * Picks the four notes that are kept with a template; other members of the sent file are dropped.
 */
const notesOf = ({ source, effect, majorDisease, revision }: Json) => ({ source, effect, majorDisease, revision });

/** The content of a folder: first its folders, then its templates. */
const inOrder = (nodes: TemplateNode[], parentId: string | undefined) =>
  nodes.filter((node) => node.parentId === parentId).sort((a, b) => Number(!!a.content) - Number(!!b.content));

/**
 * Starts at the nodes without a parent and descends by id until a node has no children. A node
 * whose parent isn't in the list doesn't appear.
 */
const tree = (nodes: TemplateNode[], parentId?: string): Json[] =>
  inOrder(nodes, parentId).map((node) => ({ ...entry(node, nodes), children: tree(nodes, node.id) }));

/** A folder or a template in a clinic's catalogue. */
function catalogueItem(node: TemplateNode, nodes: TemplateNode[]): Json {
  // Goes through `entry` so that both formats count children and tell folders apart in the same
  // way, then keeps fewer members.
  const { category, childrenCount, id, isFolder, name, ownerType, parentId, sort } = entry(node, nodes);
  return { category, childrenCount, id, isFolder, name, ownerType, parentId, sort };
}

/** The tree of folders, in the format for clinics. */
const folderTree = (folders: TemplateNode[], of?: string): Json[] =>
  inOrder(folders, of).map(({ id, name, parentId, category: ownerType }) => {
    return { id, name, parentId, ownerType, children: folderTree(folders, id) };
  });

/** A folder or template in a list; its children are among `nodes`. */
function entry(node: TemplateNode, nodes: TemplateNode[]): Json {
  // Content, author, uses, chain and subtype are taken out so that `members` doesn't carry them
  // into the reply.
  const { content, author, uses, chainId, category, subType, ...members } = node;
  return {
    ...members,
    category,
    ownerType: category,
    isFolder: content ? 0 : 1,
    childrenCount: nodes.filter(({ parentId }) => parentId === node.id).length,
    createdBy: author?.id,
    createdByName: author?.name,
  };
}
