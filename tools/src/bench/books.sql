-- Five years of bills of every kind, ending today: a million lines, 2,000 products, 5,000 parties, eight warehouses.
-- Products and parties with low numbers come far more often. The dice are powers modulo a prime, so that every run
-- writes the same books.
CREATE TEMP TABLE numbers (n INTEGER PRIMARY KEY);
WITH RECURSIVE counted(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM counted WHERE n < 281000)
INSERT INTO numbers SELECT n FROM counted;

INSERT INTO product (cac_name, idbh, spmc, spbh, splb, ggxh, spys, spdw, spjj, spsj1, kcslmin)
SELECT cac_name, n, '特一粉' || n, 'F-' || n, '分类' || ((n - 1) % 24), '25', '--', '袋', 5 + n % 80, 7 + n % 80, 50
FROM account_sets, numbers WHERE n <= 2000;
INSERT INTO warehouse (cac_name, mdmc)
SELECT cac_name, iif(n = 8, '成品库', n || '号仓库') FROM account_sets, numbers WHERE n <= 8;
INSERT INTO category (cac_name, splb) SELECT DISTINCT cac_name, splb FROM product;
CREATE TEMP TABLE parties AS
SELECT '客户' AS flag, 4400 AS count UNION ALL VALUES ('供货商', 570), ('收支科目', 30);
INSERT INTO party (cac_name, khmc, flag) SELECT cac_name, flag || n, flag FROM account_sets, parties, numbers WHERE n <= count;

-- Each kind has its share of a thousand slots, and the most lines that its bills have.
CREATE TEMP TABLE slots (slot INTEGER PRIMARY KEY, types, most, flag, count, money);
WITH shares(types, share, most) AS (VALUES
    ('销售', 499, 9), ('进货', 110, 9), ('销售退货', 15, 2), ('库存退货', 7, 2), ('代储入库', 60, 2), ('代储收购', 25, 1),
    ('兑换粮食', 50, 3), ('库存调拨', 20, 6), ('库存调价', 2, 2), ('库存损益', 5, 8), ('生产加工', 15, 5), ('采购订单', 10, 6),
    ('报价单', 10, 6), ('营业收入', 8, 0), ('其他收入', 5, 0), ('借入款项', 2, 0), ('收回欠款', 80, 0), ('预收货款', 5, 0),
    ('营业费用', 25, 0), ('其他费用', 10, 0), ('借出款项', 2, 0), ('支付欠款', 32, 0), ('预付货款', 3, 0))
INSERT INTO slots (types, most, flag, count, money)
SELECT types, most, flag, count, money
FROM shares JOIN bill_kinds USING (types) LEFT JOIN parties USING (flag) CROSS JOIN numbers WHERE n <= share;

CREATE TEMP TABLE planned AS
SELECT n, cac_name, 'B' || (1000000 + n) AS bh, types, money,
       datetime(date('now', 'localtime'), (n * 1826 / 281001 - 1825) || ' days', '8 hours') AS rq,
       flag || CAST(10 * pow(count / 10 + 1, die % 997 / 997.0) - 9 AS INTEGER) AS khmc,
       ifnull(1 + die % 991 % most, 0) AS lines, die
FROM (SELECT n, n * n % 1000037 * n % 1000037 AS die FROM numbers) CROSS JOIN slots ON slot = 1 + die % 1000
     CROSS JOIN account_sets;

INSERT INTO bill_line (cac_name, bh, idbh, types, rq, flag, flag2, spmc, spbh, sptm, splb, ggxh, spys, ggdw, mdmc, mdmc2,
                       spjj, spsj, xscb, sl, je, zk, zkje, sl_js)
WITH thrown AS (
    SELECT b.*, l.n AS place, (die + l.n * 7919) * (die + l.n * 7919) % 999983 * (b.n + l.n) % 999983 AS throw
    FROM planned b CROSS JOIN numbers l ON l.n <= lines LIMIT -1 OFFSET 0),
chosen AS (
    SELECT *, CAST(10 * pow(iif(types LIKE '代储%', 5, 201), throw / 999983.0) - 9 AS INTEGER) AS product,
           iif(throw % 23 < 16, '成品库', (throw % 23 - 15) || '号仓库') AS mdmc,
           (1 + throw % 59) * CASE WHEN types = '进货' THEN 4 WHEN types LIKE '%退货' OR types = '代储收购' THEN -1
                                   ELSE 1 END AS sl
    FROM thrown LIMIT -1 OFFSET 0)
SELECT c.cac_name, bh, place, types, rq,
       CASE types WHEN '兑换粮食' THEN iif(place = 1, '兑入商品', '兑出商品')
                  WHEN '生产加工' THEN iif(place = 1, '成品入库', '领料出库') END,
       iif(types = '兑换粮食', iif(place > 1, '成品', iif(throw % 3, '来粮加工', '代储加工')), NULL),
       spmc, spbh, '--', splb, ggxh, spys, spdw, mdmc,
       CASE types WHEN '库存调拨' THEN (1 + throw % 7) || '号仓库' WHEN '库存调价' THEN mdmc END,
       spjj + throw % 50 / 100.0, spsj1, spjj + 0.25, sl, sl * spsj1, 1, sl * spsj1, 1
FROM chosen c CROSS JOIN product p ON p.id = product;
UPDATE bill_line SET types = types;     -- runs the rule by which lines move stock

-- The opening stock is what leaves each place with one or two deliveries today.
INSERT INTO bill_line (cac_name, bh, types, rq, spmc, spbh, splb, ggxh, spys, ggdw, mdmc, spjj, sl, stock)
SELECT p.cac_name, '期初库存', '期初库存', (SELECT min(rq) FROM planned), spmc, spbh, splb, ggxh, spys, spdw, mdmc, spjj,
       30 + id % 130 - moved, 30 + id % 130 - moved
FROM (SELECT spmc, mdmc, total(stock) AS moved FROM stock_move GROUP BY 1, 2) JOIN product p USING (spmc);

INSERT INTO bill (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, ifnull(amount, die % 5000),
       abs(money) * iif(lines AND die % 7 < 3, 0, ifnull(amount, die % 5000)),
       iif(money, iif(die % 3, '现金', '农业银行'), NULL), '王敏', '经办人' || (die % 11)
FROM planned LEFT JOIN (SELECT bh, total(zkje) AS amount FROM bill_line GROUP BY bh) USING (bh);
INSERT INTO account_transfer (cac_name, bh, rq, account_out, account_in, money_je, empname)
SELECT cac_name, 'T' || n, rq, '现金', '农业银行', die % 5000, '王敏' FROM planned WHERE n % 150 = 0;

CREATE TEMP VIEW debts AS
SELECT ledger, cac_name, bh, types, rq, khmc, due * account_rec + settled * ready_money AS owed, empname, ywy
FROM bill CROSS JOIN bill_kinds USING (types) WHERE owed <> 0;
INSERT INTO receivable (cac_name, bh, types, rq, khmc, ready_money, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, owed, empname, ywy FROM debts WHERE ledger = 'receivable';
INSERT INTO payable (cac_name, bh, types, rq, khmc, ready_money, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, owed, empname, ywy FROM debts WHERE ledger = 'payable';
INSERT INTO money_journal (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy FROM bill WHERE itemmc IS NOT NULL;
