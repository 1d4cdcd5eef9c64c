-- A small grain company, with the longest names that occur.
UPDATE account_sets SET dwmc = '李家屯粮油购销有限责任公司' WHERE cac_name = :cac_name;
INSERT INTO operators (cac_name, empid, empname, emppass, idbh) VALUES
    (:cac_name, '0001', '王敏', '', 100), (:cac_name, '0002', '赵国强', '', 100), (:cac_name, '0003', '刘晓燕', '', 100);
INSERT INTO party (cac_name, khmc, flag, tel, linkman) VALUES
    (:cac_name, '李家屯粮油店', '客户', '0451-5550123', '李强'), (:cac_name, '张三', '客户', NULL, NULL),
    (:cac_name, '哈尔滨市道外区东风粮油批发市场', '客户', NULL, NULL),
    (:cac_name, '北方农垦粮食集团第三分公司', '供货商', NULL, NULL), (:cac_name, '王家粮站', '供货商', NULL, NULL),
    (:cac_name, '运费', '收支科目', NULL, NULL), (:cac_name, '加工费收入', '收支科目', NULL, NULL);
INSERT INTO warehouse (cac_name, mdmc) VALUES (:cac_name, '一号仓'), (:cac_name, '二号仓'), (:cac_name, '成品库');
INSERT INTO unit (cac_name, ggdw) VALUES (:cac_name, '袋'), (:cac_name, '吨');
INSERT INTO category (cac_name, splb) VALUES (:cac_name, '原粮'), (:cac_name, '成品');
INSERT INTO money_account (cac_name, itemmc) VALUES (:cac_name, '农业银行');
INSERT INTO product (cac_name, idbh, spmc, spbh, sptm, splb, ggxh, spys, spdw, spjj, spsj1, spsj2, spsj3, kcslmin) VALUES
    (:cac_name, 1, '小麦 二等', 'A-102', '6901234567001', '原粮', '50', '--', '斤', 1.12, 1.28, 1.26, 1.25, 500),
    (:cac_name, 2, '特一粉 25kg', 'F-025', '6901234567018', '成品', '25', '--', '袋', 71.5, 86, 84, 83, 20),
    (:cac_name, 3, '玉米', 'A-201', '6901234567025', '原粮', '--', '--', '斤', 0.93, 1.05, 1.04, 1.02, 1000),
    (:cac_name, 4, '东北珍珠米 五常产地 真空礼盒装 5kg', 'R-305', '6901234567032', '成品', '5', '--', '袋', 38, 52.8, 50, 49, 10),
    (:cac_name, 5, '大豆', 'A-301', '6901234567049', '原粮', '--', '--', '斤', 2.35, 2.6, 2.58, 2.55, 300);
WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 14)
INSERT INTO bill (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy, demo)
SELECT :cac_name, strftime('%Y%m%d', 'now', 'localtime') || '-' || substr('000' || (9000 + i), -4), iif(i % 3, '销售', '进货'),
    datetime('now', 'localtime', '-' || (i % 5) || ' days'), iif(i % 3, iif(i % 2, '李家屯粮油店', '哈尔滨市道外区东风粮油批发市场'), '北方农垦粮食集团第三分公司'),
    iif(i % 3, 1280 + 860, 5600 + 7150), iif(i % 4, iif(i % 3, 2140, 12750), 1000), '现金', '系统管理员', '系统管理员', '' FROM n;
INSERT INTO bill_line (cac_name, bh, idbh, types, rq, spmc, spbh, sptm, splb, ggxh, spys, ggdw, mdmc, spjj, spsj, xscb, sl, je, zk, zkje, sl_js, spdemo)
SELECT b.cac_name, b.bh, p.idbh, b.types, b.rq, p.spmc, p.spbh, p.sptm, p.splb, p.ggxh, p.spys, p.spdw, iif(p.idbh = 1, '一号仓', '成品库'), p.spjj, p.spsj1, p.spjj,
    iif(b.types = '进货', iif(p.idbh = 1, 5000, 100), iif(p.idbh = 1, 1000, 10)),
    iif(b.types = '进货', iif(p.idbh = 1, 5600, 7150), iif(p.idbh = 1, 1280, 860)), 1,
    iif(b.types = '进货', iif(p.idbh = 1, 5600, 7150), iif(p.idbh = 1, 1280, 860)), 0, ''
FROM bill b JOIN product p ON p.cac_name = b.cac_name AND p.idbh <= 2
WHERE b.cac_name = :cac_name AND b.types IN ('进货', '销售') ORDER BY b.bh, p.idbh;
-- The first sale and the first purchase came back.
INSERT INTO bill (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy, demo)
SELECT cac_name, substr(min(bh), 1, 9) || iif(types = '销售', '9021', '9022'), iif(types = '销售', '销售退货', '库存退货'), rq, khmc, -account_rec, -account_rec, itemmc, empname, ywy, '退货'
FROM bill WHERE cac_name = :cac_name AND types IN ('进货', '销售') GROUP BY types;
INSERT INTO bill_line (cac_name, bh, idbh, types, rq, spmc, spbh, sptm, splb, ggxh, spys, ggdw, mdmc, spjj, spsj, xscb, sl, je, zk, zkje, sl_js, spdemo)
SELECT l.cac_name, r.bh, l.idbh, r.types, r.rq, spmc, spbh, sptm, splb, ggxh, spys, ggdw, mdmc, spjj, spsj, xscb, -sl, -je, zk, -zkje, sl_js, spdemo
FROM bill r JOIN bill_line l ON l.cac_name = r.cac_name AND l.types || '退货' = replace(r.types, '库存', '进货')
WHERE r.cac_name = :cac_name AND l.bh = (SELECT min(bh) FROM bill b WHERE b.cac_name = r.cac_name AND b.types = l.types);
INSERT INTO receivable (cac_name, bh, types, rq, khmc, ready_money, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, account_rec - ready_money, empname, ywy FROM bill WHERE cac_name = :cac_name AND types = '销售' AND account_rec <> ready_money;
INSERT INTO payable (cac_name, bh, types, rq, khmc, ready_money, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, account_rec - ready_money, empname, ywy FROM bill WHERE cac_name = :cac_name AND types = '进货' AND account_rec <> ready_money;
INSERT INTO money_journal (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy)
SELECT cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy FROM bill WHERE cac_name = :cac_name AND types IN ('进货', '销售');
