/*
 * Keeps the suppliers of all chains in one list, starting with the same examples for each chain.
 * Lookups first narrow the list to a chain, so names and licences need to be unique only within
 * it. Adding a supplier uses these lookups to refuse duplicates before anything is stored.
 */
import { SupplierItemStatus } from "@/data/goods/stock-codes";
import { GoodsTypeId, PharmacyType } from "../../../src/data/goods/goods-types";
import { type Json, requiredText, ServiceError } from "../../http";
import { newId } from "../../ids";
import { People } from "../people/people";
import type { World } from "../world";

export interface Supplier {
  id: string;
  chainId: string;
  name: string;
  status: SupplierItemStatus;
  license: string;
  contact: string;
  mobile: string;
  mark: string;
  pharmacyType: number;
  created: Date;
  extendInfo?: unknown;
}

/**
 * Fields given here win over the defaults set in the constructor, which is how one example becomes
 * disabled and another gets the virtual pharmacy type.
 */
const examples = [
  { name: "江南医药配送", contact: "钱立", mobile: "13900000001", mark: "每周二、周五送货" },
  { name: "杏林药材商行", contact: "孙桂香", mobile: "13900000002", mark: "中药饮片、颗粒" },
  { name: "安和医疗器械", contact: "李卫", mobile: "13900000003", mark: "" },
  {
    name: "和顺批发部",
    contact: "周平",
    mobile: "13900000004",
    mark: "已停止合作",
    status: SupplierItemStatus.disable,
  },
  {
    name: "清和代煎配送",
    contact: "沈青",
    mobile: "13900000005",
    mark: "只供代煎中心",
    pharmacyType: PharmacyType.virtual,
    extendInfo: { restrictGoodsTypeIds: [GoodsTypeId.medicineChinesePiece, GoodsTypeId.medicineChineseGranule] },
  },
];

/** The chains' suppliers. */
export class Suppliers {
  readonly suppliers: Supplier[];

  constructor(private readonly world: World) {
    // Several clinics can share a chain; the set makes sure that each chain gets the examples
    // once.
    const chains = new Set(world.store(People).clinics.map(({ chainId }) => chainId));
    this.suppliers = [...chains].flatMap((chainId) =>
      examples.map((supplier, index) => ({
        id: `${chainId}-supplier-${index + 1}`,
        chainId,
        status: SupplierItemStatus.enable,
        license: `3301000000000${index + 1}`,
        pharmacyType: 0,
        created: new Date("2024-03-01T01:00:00Z"),
        ...supplier,
      })),
    );
  }

  /**
   * The array is new, but it holds the stored objects themselves, so a change to one of them is a
   * change to the store.
   */
  of(chainId: string): Supplier[] {
    return this.suppliers.filter((supplier) => supplier.chainId === chainId);
  }

  /**
   * Disabled suppliers match too, so their names stay taken.
   */
  named(chainId: string, name: string): Supplier[] {
    return this.of(chainId).filter((supplier) => supplier.name === name.trim());
  }

  /**
   * An empty licence matches nothing. Otherwise only one supplier per chain could be added without
   * a licence.
   */
  licensed(chainId: string, license: string): Supplier[] {
    return this.of(chainId).filter((supplier) => !!license.trim() && supplier.license === license.trim());
  }

  /**
   * Both duplicate checks run before the push, so a refused request leaves the list as it was. A
   * missing text becomes an empty string, and a missing or non-numeric pharmacyType becomes 0.
   */
  add(chainId: string, request: Json): Supplier {
    const text = (name: string) => String(request[name] ?? "").trim();
    const name = requiredText(request.name, "请输入供应商名称");
    if (this.named(chainId, name).length > 0) throw new ServiceError(400, "该供应商已存在");
    if (this.licensed(chainId, text("license")).length > 0) throw new ServiceError(400, "该许可证号已存在");
    const supplier: Supplier = {
      id: newId(),
      chainId,
      name,
      status: SupplierItemStatus.enable,
      license: text("license"),
      contact: text("contact"),
      mobile: text("mobile"),
      mark: text("mark"),
      pharmacyType: Number(request.pharmacyType) || 0,
      created: this.world.now(),
      extendInfo: request.extendInfo,
    };
    this.suppliers.push(supplier);
    return supplier;
  }
}
