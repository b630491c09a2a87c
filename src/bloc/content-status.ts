/** What the body of a loading page or view shows. */
export enum KIVNetworkPageContentStatus {
  none = 0,
  loading = 1,
  empty = 2,
  show_data = 3,
  loadingMore = 4,
  error = 5,
  refresh = 6,
  noMoreData = 7,
}
