/*
 * Builds the JSON in which the routes answer goods, batches and member prices. A goods record
 * joins the goods' own members with the prices the catalogue has for the clinic and with counts
 * taken from the batches of the chosen pharmacy. Stock is handled as levels in pieces until
 * `counts` splits them into packages and loose pieces. A composite goods goes through `child` back
 * into `goods`, so its parts are full records as well. The class only reads the stores it keeps.
 */
import { subtract } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { product } from "../../money";
import { Catalogue, countsOf, type Goods, isStocked } from "../../world/goods/goods";
import { Suppliers } from "../../world/goods/suppliers";
import { type MemberType, MemberTypes } from "../../world/patients/member-types";
import { Pharmacies, type Pharmacy } from "../../world/stock/pharmacies";
import { type Batch, Stock, type StockLevel, stockIdOf } from "../../world/stock/stock";
import type { World } from "../../world/world";

/** Means all pharmacies of a clinic together. */
export const allPharmacies = -1;

/** the stock of every goods at a partner drugstore, in pieces */
const partnerPieces = 6000;

/** Goods and batches in the forms in which the client's records expect them. */
export class GoodsRecords {
  private readonly catalogue: Catalogue;
  private readonly stock: Stock;
  private readonly pharmacies: Pharmacies;
  private readonly memberTypes: MemberTypes;

  constructor(private readonly world: World) {
    this.memberTypes = world.store(MemberTypes);
    this.catalogue = world.store(Catalogue);
    this.stock = world.store(Stock);
    this.pharmacies = world.store(Pharmacies);
  }

  /** The pharmacy whose stock a record shows; undefined means all pharmacies together. */
  roomOf(clinicId: string, goods: Goods, pharmacyNo: number | undefined): Pharmacy | undefined {
    // The order matters: a clinic with a single pharmacy gets that one whatever number was asked
    // for, even `allPharmacies`. A missing or unknown number leads to the home pharmacy for the
    // goods' type.
    const rooms = this.pharmacies.of(clinicId);
    if (rooms.length === 1) return rooms[0];
    if (pharmacyNo === allPharmacies) return undefined;
    const room = this.pharmacies.stockedBy(clinicId).find(({ no }) => no === pharmacyNo);
    return room ?? this.pharmacies.homeOf(clinicId, goods.typeId);
  }

  /** A goods with the prices of a clinic and the stock of one of its pharmacies. */
  goods(clinicId: string, goods: Goods, pharmacyNo?: number, lockedFor?: string): Json {
    // The chain's prices are set aside under names of their own, because the clinic's prices take
    // over `packagePrice` and `piecePrice` in the record.
    const { chainId: _, packagePrice: chainPackagePrice, piecePrice: chainPiecePrice, ...members } = goods;
    const record: Json = {
      ...members,
      ...this.catalogue.pricesIn(clinicId, goods),
      chainPackagePrice,
      chainPiecePrice,
      customTypeName: this.catalogue.customTypes.find(({ id }) => id === goods.customTypeId)?.name,
      children: goods.children?.map((child: Json) => this.child(clinicId, child)),
    };
    // What isn't kept in stock can't run out, so the record ends here without counts or a
    // pharmacy.
    if (!isStocked(goods)) return { ...record, noStocks: false };
    // A partner has to be looked for before `roomOf`, which would turn its number into one of the
    // clinic's own pharmacies. Its stock is a fixed amount with nothing locked, and no batches are
    // read for it.
    const partner = this.pharmacies.partner(clinicId, pharmacyNo);
    if (partner) {
      const place = { pharmacyNo, pharmacyName: partner.name };
      const stock = counts(goods, { total: partnerPieces, locked: 0, sellable: partnerPieces });
      return { ...record, ...place, ...stock, noStocks: false };
    }

    const room = this.roomOf(clinicId, goods, pharmacyNo);
    // The batches of the whole clinic are needed even if one pharmacy was chosen, since
    // `pharmacyGoodsStockList` below shows the stock of the others beside it.
    const batches = this.stock.batchesOf(goods.id, { clinicId });
    // the stock of virtual pharmacies doesn't count, because it can't be handed out here
    const rooms = room ? [room] : this.pharmacies.of(clinicId);
    const inRoom = batches.filter((batch) => rooms.some(({ no }) => no === batch.pharmacyNo));
    const level = this.stock.levelOf(inRoom, lockedFor);
    // Sorted as numbers, because the default order compares text and would put 10 before 9.
    // Without batches both the lowest and the highest cost stay undefined.
    const costs = inRoom.map(({ packageCostPrice }) => packageCostPrice).sort((a, b) => a - b);
    // `noStocks` goes by the sellable pieces and not by the total, so a record can show packages
    // and still be out of stock, for example when all of them are locked.
    return {
      ...record,
      ...counts(goods, level),
      noStocks: level.sellable <= 0,
      pharmacyNo: room?.no,
      pharmacyName: room?.name,
      minPackageCostPrice: costs[0],
      maxPackageCostPrice: costs.at(-1),
      pharmacyGoodsStockList: this.pharmacies.of(clinicId).map(({ no, name }) => {
        const inThisRoom = batches.filter((batch) => batch.pharmacyNo === no);
        const { stockPackageCount, stockPieceCount } = counts(goods, this.stock.levelOf(inThisRoom, lockedFor));
        const lastPackageCostPrice = latest(inThisRoom)?.packageCostPrice;
        return { pharmacyNo: no, pharmacyName: name, stockPackageCount, stockPieceCount, lastPackageCostPrice };
      }),
    };
  }

  batch(goods: Goods, batch: Batch, lockedFor?: string): Json {
    // These members are taken out so that the raw piece figures don't reach the client, which gets
    // the counts instead. `supplierId` goes back in unchanged.
    const { pieces, loose, isPricedByPiece, supplierId, ...members } = batch;
    const supplier = this.world.store(Suppliers).suppliers.find(({ id }) => id === supplierId);
    return {
      ...members,
      stockId: stockIdOf(batch.batchId),
      supplierId,
      supplier: supplier?.name,
      pharmacyName: this.pharmacies.stockedBy(batch.clinicId).find(({ no }) => no === batch.pharmacyNo)?.name,
      pieceNum: goods.pieceNum,
      packageUnit: goods.packageUnit,
      pieceUnit: goods.pieceUnit,
      ...counts(goods, this.stock.levelOf([batch], lockedFor)),
    };
  }

  /** The price of a goods for members of a type. */
  memberPrice(clinicId: string, goods: Goods, { id, name }: MemberType): Json {
    // Discounts start from the clinic's price and not from the chain's. With `isPrice` the
    // discount value is itself the package price; otherwise a price of 12.8 and a factor of 0.9
    // give 11.52. The piece price goes through the factor in both cases and is left out if the
    // goods has none. A missing package price counts as 0.
    const prices = this.catalogue.pricesIn(clinicId, goods);
    const { packagePrice = 0, piecePrice } = prices;
    const { discountType, discountValue, isPrice, factor } = this.memberTypes.termsFor(id, goods, prices);
    return {
      memberTypeId: id,
      memberCardName: name,
      discountType,
      discountValue,
      packagePrice: isPrice ? discountValue : product(packagePrice, factor),
      ...(piecePrice !== undefined && { piecePrice: product(piecePrice, factor) }),
    };
  }

  /**
   * Lays the three members that describe the part's share in the composite over the record of the
   * goods itself. No pharmacy number is passed on, so the part's stock is shown for its default
   * pharmacy. A part that the catalogue doesn't know stays as it is. As this and `goods` call each
   * other, a goods must not contain itself.
   */
  private child(clinicId: string, child: Json): Json {
    const goods = this.catalogue.find(child.id);
    if (!goods) return child;
    const { composePackageCount, composePieceCount, composeUseDismounting } = child;
    return { ...this.goods(clinicId, goods), composePackageCount, composePieceCount, composeUseDismounting };
  }
}

/**
 * The batch received last. Of two received at the same time the one further back in the list wins,
 * and an empty list gives undefined.
 */
export const latest = (batches: readonly Batch[]) =>
  batches.reduce<Batch | undefined>(
    (last, batch) => (last && last.received > batch.received ? last : batch),
    undefined,
  );

/**
 * Each level is split on its own, because packages and pieces can't be subtracted separately. With
 * 10 pieces to a package, 32 in total are 3 and 2, 15 locked are 1 and 5, and the 17 left are 1
 * and 7, not 2 and -3. The `available` and `out` members carry the same numbers, while the `stock`
 * members show what can be sold.
 */
export function counts(goods: Goods, { total, locked, sellable }: StockLevel) {
  const all = countsOf(goods, total);
  const held = countsOf(goods, locked);
  const free = countsOf(goods, subtract(total, locked));
  const forSale = countsOf(goods, sellable);
  return {
    packageCount: all.packageCount,
    pieceCount: all.pieceCount,
    lockingPackageCount: held.packageCount,
    lockingPieceCount: held.pieceCount,
    availablePackageCount: free.packageCount,
    availablePieceCount: free.pieceCount,
    outPackageCount: free.packageCount,
    outPieceCount: free.pieceCount,
    stockPackageCount: forSale.packageCount,
    stockPieceCount: forSale.pieceCount,
  };
}
