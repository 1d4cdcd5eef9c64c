-- The rule by which lines move stock, and the figures that follow from the bills. Made anew whenever
-- this text changes. The program puts in the condition is_sale of core/bills/sales.h.

-- Sets what a line adds to own stock and to the client's deposit.
CREATE TRIGGER bill_line_changed AFTER UPDATE OF types, flag, flag2, spjj, sl ON bill_line BEGIN
    UPDATE bill_line SET
        stock = CASE
            WHEN types IN ('进货', '库存退货', '期初库存', '库存损益') THEN coalesce(sl, 0)
            WHEN types IN ('销售', '销售退货', '库存调拨', '库存调价') THEN -coalesce(sl, 0)
            WHEN types = '代储收购' AND spjj <> 0 THEN -coalesce(sl, 0)     -- at price 0 the farmer took it home
            WHEN flag IN ('兑入商品', '成品入库') THEN coalesce(sl, 0)
            WHEN flag = '领料出库' OR flag = '兑出商品' AND flag2 <> '代储加工' THEN -coalesce(sl, 0)
            ELSE 0 END,
        deposit = CASE
            WHEN types IN ('代储入库', '代储收购') THEN coalesce(sl, 0)
            WHEN types = '兑换粮食' AND flag2 = '代储加工' THEN -coalesce(sl, 0)
            ELSE 0 END
    WHERE id = new.id;
END;
CREATE TRIGGER bill_line_added AFTER INSERT ON bill_line BEGIN
    UPDATE bill_line SET types = types WHERE id = new.id;       -- runs the rule above
END;

-- A product keeps the barcode that a bill gave it, where no window shows it. Once that barcode is deleted or
-- changed in the directory, bills must not get it from the product.
CREATE TRIGGER barcode_removed AFTER DELETE ON barcode BEGIN
    UPDATE product SET sptm = NULL WHERE cac_name = old.cac_name AND spmc = old.spmc AND sptm = old.sptm;
END;
CREATE TRIGGER barcode_changed AFTER UPDATE OF sptm, spmc ON barcode
WHEN new.sptm IS NOT old.sptm OR new.spmc IS NOT old.spmc BEGIN
    UPDATE product SET sptm = NULL WHERE cac_name = old.cac_name AND spmc = old.spmc AND sptm = old.sptm;
END;

-- Differences and products are rounded to 6 places, which removes the residue of binary numbers.

-- Lines with what their header says.
CREATE VIEW bill_detail AS
SELECT l.*, b.khmc, b.itemmc, b.empname, b.ywy
FROM bill_line l JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh;

-- Own stock, line by line. Transfers and price adjustments go out and come in again.
CREATE VIEW stock_move AS
SELECT id, cac_name, bh, idbh, types, rq, splb, spmc, spbh, spys, ggxh, ggdw, mdmc, spjj, stock
FROM bill_line
WHERE stock <> 0
UNION ALL
SELECT id, cac_name, bh, idbh, types, rq, splb, spmc, spbh, spys, ggxh, ggdw, mdmc2, spjj, sl
FROM bill_line
WHERE types IN ('库存调拨', '库存调价');

-- Own stock as it stands, by place.
CREATE VIEW stock_on_hand AS SELECT cac_name, spmc, mdmc, splb, spbh, spys, ggxh, sl FROM stock_place;

-- Inserting into this view books a quantity on its place.
CREATE VIEW stock_booking AS SELECT * FROM stock_place;
CREATE TRIGGER stock_booked INSTEAD OF INSERT ON stock_booking WHEN new.sl <> 0 BEGIN
    INSERT INTO stock_place
    VALUES (new.cac_name, ifnull(new.spmc, ''), ifnull(new.mdmc, ''), ifnull(new.splb, ''), ifnull(new.spbh, ''),
            ifnull(new.spys, ''), ifnull(new.ggxh, ''), round(new.sl, 6), new.lines)
    ON CONFLICT DO UPDATE SET sl = round(sl + excluded.sl, 6), lines = lines + excluded.lines;
    DELETE FROM stock_place WHERE new.lines < 0 AND cac_name = new.cac_name AND spmc = ifnull(new.spmc, '') AND lines = 0;
END;
CREATE TRIGGER stock_added AFTER INSERT ON bill_line WHEN new.stock <> 0 OR new.types IN ('库存调拨', '库存调价') BEGIN
    INSERT INTO stock_booking VALUES
        (new.cac_name, new.spmc, new.mdmc, new.splb, new.spbh, new.spys, new.ggxh, new.stock, 1),
        (new.cac_name, new.spmc, new.mdmc2, new.splb, new.spbh, new.spys, new.ggxh, new.sl * (new.types IN ('库存调拨', '库存调价')), 1);
END;
CREATE TRIGGER stock_changed AFTER UPDATE OF cac_name, spmc, mdmc, mdmc2, splb, spbh, spys, ggxh, types, sl, stock ON bill_line BEGIN
    INSERT INTO stock_booking VALUES
        (new.cac_name, new.spmc, new.mdmc, new.splb, new.spbh, new.spys, new.ggxh, new.stock, 1),
        (new.cac_name, new.spmc, new.mdmc2, new.splb, new.spbh, new.spys, new.ggxh, new.sl * (new.types IN ('库存调拨', '库存调价')), 1),
        (old.cac_name, old.spmc, old.mdmc, old.splb, old.spbh, old.spys, old.ggxh, -old.stock, -1),
        (old.cac_name, old.spmc, old.mdmc2, old.splb, old.spbh, old.spys, old.ggxh, -old.sl * (old.types IN ('库存调拨', '库存调价')), -1);
END;
CREATE TRIGGER stock_removed AFTER DELETE ON bill_line BEGIN
    INSERT INTO stock_booking VALUES
        (old.cac_name, old.spmc, old.mdmc, old.splb, old.spbh, old.spys, old.ggxh, -old.stock, -1),
        (old.cac_name, old.spmc, old.mdmc2, old.splb, old.spbh, old.spys, old.ggxh, -old.sl * (old.types IN ('库存调拨', '库存调价')), -1);
END;
-- Counted anew whenever the triggers are made.
DELETE FROM stock_place;
INSERT INTO stock_place
SELECT cac_name, ifnull(spmc, ''), ifnull(mdmc, ''), ifnull(splb, ''), ifnull(spbh, ''), ifnull(spys, ''), ifnull(ggxh, ''), round(sum(stock), 6), count(*)
FROM stock_move WHERE stock <> 0 GROUP BY 1, 2, 3, 4, 5, 6, 7;

-- Where a kind of bill counts, as factors on its stored amounts. `family` is 1 for money that usually comes in.
CREATE VIEW kind_role AS
SELECT *, $is_sale AS sells,
       (types IN ('进货', '库存退货')) - (types = '代储收购') AS buys,
       types IN ('营业收入', '其他收入') AS earns,
       types IN ('营业费用', '其他费用') AS spends,
       ledger IS 'receivable' AS to_receivable, ledger IS 'payable' AS to_payable,
       money * iif(types IN ('库存退货', '销售退货', '代储收购'), -1, 1) AS family
FROM bill_kinds;

-- Opening receivables and payables, shaped like bills of their kind. They count in the period of their date,
-- in every report alike. Their headers, and that of the opening funds, stay without date and amounts.
CREATE VIEW opening_debt AS
SELECT cac_name, types, rq, khmc, 0 AS account_rec, ready_money FROM receivable INDEXED BY receivable_bill WHERE bh = '期初应收款'
UNION ALL
SELECT cac_name, types, rq, khmc, 0, ready_money FROM payable INDEXED BY payable_bill WHERE bh = '期初应付款';

-- Sold and returned lines, for a period. Cost is not rounded line by line: round() costs more than the reading.
CREATE VIEW sold_line AS
SELECT cac_name, bh, rq, spmc, spbh, splb, ggxh, mdmc, sl, zkje, sl * abs(xscb) AS cost
FROM bill_line INDEXED BY bill_line_date WHERE $is_sale;

-- Money accounts: + comes in, - goes out. A transfer stands under both of its accounts.
CREATE VIEW money_move AS
SELECT j.cac_name, j.bh, j.types, j.rq, j.khmc, j.itemmc, j.empname, j.ywy, j.demo,
       k.money * j.ready_money AS ready_money
FROM money_journal j JOIN bill_kinds k ON k.types = j.types
UNION ALL
SELECT cac_name, bh, types, rq, NULL, account_out, empname, NULL, NULL, -money_je
FROM account_transfer
UNION ALL
SELECT cac_name, bh, types, rq, NULL, account_in, empname, NULL, NULL, money_je
FROM account_transfer;
