-- The rule by which lines move stock, and the figures that follow from the bills. Made anew whenever
-- this text changes.

-- The one rule by which lines move stock.
CREATE TRIGGER bill_line_changed AFTER UPDATE OF types, flag, flag2, spjj, sl ON bill_line BEGIN
    UPDATE bill_line SET
        stock = CASE
            WHEN types IN ('进货', '库存退货', '期初库存', '库存损益') THEN coalesce(sl, 0)
            WHEN types IN ('销售', '销售退货', '维修业务', '库存调拨', '库存调价') THEN -coalesce(sl, 0)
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

-- Figures -----------------------------------------------------------------------------------
-- Differences and products are rounded to 6 places, which removes the residue of binary numbers.

-- Lines with what their header says.
CREATE VIEW bill_detail AS
SELECT l.*, b.khmc, b.itemmc, b.empname, b.ywy
FROM bill_line l JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh;

-- Sold and returned lines; a return takes its amount, its cost and its profit off.
CREATE VIEW sale_figures AS
SELECT *, round(sl * abs(xscb), 6) AS cost, round(zkje - sl * abs(xscb), 6) AS gro_pro
FROM bill_detail
WHERE types IN ('销售', '销售退货');

-- Own stock, line by line. Transfers and price adjustments go out and come in again.
CREATE VIEW stock_move AS
SELECT cac_name, bh, idbh, types, rq, splb, spmc, spbh, spys, ggxh, ggdw, mdmc, spjj, stock
FROM bill_line
WHERE stock <> 0
UNION ALL
SELECT cac_name, bh, idbh, types, rq, splb, spmc, spbh, spys, ggxh, ggdw, mdmc2, spjj, sl
FROM bill_line
WHERE types IN ('库存调拨', '库存调价');

-- Own stock as it stands, by warehouse and product. Add up `sl`: a place can have two rows.
CREATE VIEW stock_on_hand AS
SELECT cac_name, spmc, mdmc, splb, spbh, spys, ggxh, sum(stock) AS sl
FROM bill_line
GROUP BY cac_name, spmc, mdmc, splb, spbh, spys, ggxh
UNION ALL
SELECT cac_name, spmc, mdmc2, splb, spbh, spys, ggxh, sum(sl)
FROM bill_line
WHERE types IN ('库存调拨', '库存调价')
GROUP BY cac_name, spmc, mdmc2, splb, spbh, spys, ggxh;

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
