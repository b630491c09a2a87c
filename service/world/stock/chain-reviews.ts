/** 1: the head office has to approve its clinics' orders before they are booked. Only tests switch it on. */
export class ChainReviews {
  stockCheckChainReview = 0;
  stockInChainReview = 0;
  stockOutChainReview = 0;
  stockTransChainReview = 0;
  stockReceptionChainReview = 0;
  /** 1: transfers between clinics may have another price than the cost in stock */
  stockTransDiffPrice = 1;
}
