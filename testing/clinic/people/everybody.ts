import { Charges } from "@service/world/charge/charges";
import { ModuleIds } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import type { Steps } from "./steps";

const desks = {
  registration: ModuleIds.MODULE_ID_REGISTER,
  outpatient: ModuleIds.MODULE_ID_OUTPATIENT,
  charge: ModuleIds.MODULE_ID_CHARGE,
  pharmacy: ModuleIds.MODULE_ID_PHARMACY,
};

/** What everybody does at times, and what happens to him. */
export const everybody: Steps = {
  /** The person taps on meanwhile. */
  async "has a bad connection"(phone) {
    const begin = phone.pick([1, 2, 3, 4, 6, 9]);
    const calls = phone.pick(["change is", "read is", "3 reads are", "9 reads are"]);
    phone.later(begin, `the next ${calls} ${phone.pick(["lost", "refused", "late", "late"])}`);
    phone.later(begin + phone.pick([1, 2, 4, 6]), "the answers come");
  },
  "does something else meanwhile": "the phone is put aside",
  "leaves a page while it loads":
    "home → 门诊|收费|挂号|药房|护士站|库存 → the next 9 reads are late → row *? → back → the answers come",
  /** Nothing seems to happen. */
  async "taps again while he waits"(phone) {
    await phone.follow(phone.pick(["the next change is late", "the next 9 reads are late"]));
    const offer = phone.pick(phone.meant("*"));
    await phone.tap(offer);
    if (phone.offers.some(({ view }) => view === offer.view)) await phone.tap(offer);
    await phone.follow("the answers come");
  },
  /** It arrives while he does something else. */
  async "follows a link"(phone) {
    const bills = phone.clinic.service.world.store(Charges).list(phone.clinicNow.clinicId, {});
    const own = Object.entries(desks).filter(([, module]) => mayEnter(phone.client.userCenter.clinic, [module]));
    const lists = own.map(([desk]) => `kiv://${desk}/tab`);
    const link = phone.pick([...lists, `kiv://charge/sheet?chargeId=${phone.pick(bills).id}`]);
    phone.later(phone.pick([1, 2, 3, 5]), link);
  },
  async "tries something"(phone) {
    for (let taps = phone.pick([1, 2, 3]); taps > 0; taps--) {
      await phone.tap(phone.pick(phone.offers.filter(({ text }) => text !== "退出登录")));
    }
  },
  /** An open page must show what a new one shows. */
  async "closes the sheet and opens it again"(phone) {
    // nobody is told of each sale that takes from the stock
    if (phone.pageName === "药品/物资详情") return undefined;
    // neither hints nor a clock that runs, nor the pharmacy's steps and what a box contains, of which nobody is told
    const said = (text: string) =>
      !/^请|:\d\d:\d\d|^\d\d-\d\d \d\d:\d\d |^[\d.]+\w+×|[待已](审核|审方|调配|加工|发货|快递)/.test(text);
    const before = phone.sheet.filter(said);
    const open = phone.usablePages.length;
    await phone.follow("back");
    // it asks before something is lost
    if (phone.usablePages.length >= open) return phone.follow("back");
    await phone.tap(phone.rows.find(({ id }) => id === phone.lastRow));
    const after = phone.sheet.filter(said);
    // a colleague who has waited for the sheet gets it while it is closed
    const isTaken = after.some((text) => /正在.+，暂不能/.test(text));
    // the prices of a line, a list, the menu below a chat
    const wasUnfolded = ["删除", "收起", "快捷回复"].some((text) => before.includes(text));
    if (after[0] !== before[0] || phone.connection.isBad || isTaken || wasUnfolded) return undefined;
    const [gone, come] = [
      before.filter((text) => !after.includes(text)),
      after.filter((text) => !before.includes(text)),
    ];
    return gone.length + come.length > 0 ? `${gone.join(" ")} became ${come.join(" ")}` : undefined;
  },
};
