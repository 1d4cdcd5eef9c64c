-- The index holds all that a warehouse's lot walk reads. Fetching each lot's row from the table took nearly half the
-- time of the stock lists by place.
DROP INDEX bill_line_place_lots;
CREATE INDEX bill_line_place_lots ON bill_line
    (cac_name, spmc, iif(types = '库存调拨', mdmc2, mdmc), rq, id,
     types, bh, mdmc, mdmc2, splb, spbh, spys, ggxh, sl, stock, spjj, xscb)
    WHERE stock > 0 OR types IN ('进货', '库存退货') OR types IN ('库存调价', '库存调拨');
