/*
 * Shows prepaid cards for paying a charge sheet, by patient, by mobile number or by card, and
 * finds and verifies members. Patients and cards are looked up within the session's chain. Card
 * answers share the same helpers for holder and money, so balances are worked out in one place.
 */
import { toDay } from "../../dates";
import { area, body, found, ok, requiredText, type ServiceContext } from "../../http";
import { total } from "../../money";
import { Catalogue, nameOf } from "../../world/goods/goods";
import { type PatientCard, PatientCards } from "../../world/patients/patient-cards";
import { Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { ChargeRequests } from "../charge/charge-requests";

/** Prepaid cards, and members with a balance. */
export function patientCards(world: World) {
  const cards = world.store(PatientCards);
  const patients = world.store(Patients);
  const requests = new ChargeRequests(world);

  const chainOf = (c: ServiceContext) => c.var.session.clinic.chainId;
  const patientOf = (c: ServiceContext) => found(patients.find(chainOf(c), c.req.param("patientId")), "患者不存在");
  const holder = ({ patient }: PatientCard) => ({
    patientId: patient.id,
    patientName: patient.name,
    patientMobile: patient.mobile,
  });
  // The balance is the principal plus the present: 300 and 50 give 350. It does not look at
  // expiry; callers do that.
  const balances = ({ principal, present, endDate }: PatientCard) => {
    const cardBalance = total([principal, present]);
    return { principal, present, cardBalance, endDate: toDay(endDate) };
  };
  // Each service on a card must have its goods in the catalogue, since the name is read without a
  // test for a missing entry.
  const row = (card: PatientCard) => ({
    id: card.id,
    cardName: card.name,
    ...holder(card),
    ...balances(card),
    isOutOfUseRangeCard: cards.isExpired(card) ? 1 : 0,
    deductItems: card.services.map(({ goodsId: id, left: leftCount }) => {
      return { id, goodsName: nameOf(world.store(Catalogue).find(id)!), leftCount };
    }),
  });

  return area()
    .get("/charge/:id/patient-card", (c) => {
      const { patient } = requests.sheet(c);
      // A sheet without a patient has no cards to offer, so the list is empty.
      const own = patient ? cards.of(patient) : [];
      const patientCards = own.map((card) => {
        const money = balances(card);
        // An expired card stays in the list with its real `cardBalance`, but 0 of it is available:
        // 350 on the card, 0 to pay with.
        const availableBalance = cards.isExpired(card) ? 0 : money.cardBalance;
        return { id: card.id, name: card.name, payModeId: card.id, ...holder(card), ...money, availableBalance };
      });
      return ok(c, { patientCards });
    })
    .get("/promotions/card/patient/:patientId/list", (c) => ok(c, { rows: cards.of(patientOf(c)).map(row) }))
    .get("/promotions/card/patients/list-by-mobile", (c) => {
      // This route stands before the one with a card id, whose pattern also fits this path.
      const mobile = requiredText(c.req.query("mobile"), "请输入手机号");
      // Several patients may share a number, so the answer joins the cards of all holders.
      const holders = patients.ofChain(chainOf(c)).filter((patient) => patient.mobile === mobile);
      return ok(c, { rows: holders.flatMap((patient) => cards.of(patient)).map(row) });
    })
    .get("/promotions/card/patients/:id", (c) =>
      ok(c, row(found(cards.find(chainOf(c), c.req.param("id")), "卡项不存在"))),
    )
    .get("/patients/query/bymobilelast4", (c) => {
      // A missing key fails the length test below and gives no rows instead of an error.
      const key = c.req.query("key") ?? "";
      // fewer digits would list strangers
      const isKnown = ({ mobile }: { mobile?: string | undefined }) => key.length >= 4 && !!mobile?.endsWith(key);
      // Keys longer than four digits work too and narrow the result: `endsWith` accepts up to the
      // full number. Patients without a membership are left out, which `membership!` below relies
      // on.
      const members = patients.ofChain(chainOf(c)).filter((patient) => patient.membership && isKnown(patient));
      const rows = members.map(({ id, name, sex, mobile, membership }) => {
        return { id, name, sex, mobile, memberTypeName: membership!.type.name };
      });
      return ok(c, { rows });
    })
    .post("/patients/:patientId/member/password/verification", async (c) => {
      const patient = patientOf(c);
      // Nothing is returned from the check to test here, so a refusal has to be thrown; the answer
      // below is reached only after it has passed.
      patients.requireMemberPassword(patient, (await body(c)).password);
      return ok(c, { memberId: patient.id });
    });
}
