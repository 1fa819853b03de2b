#pragma once
#include "base/Geometry.h"
#include "core/Date.h"
#include "state/item/ItemData.h"
#include "tables/Activity.h"
#include "tables/Values.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What screens compute and write in many places. The helpers that make nodes stand in GameUtilNodes.h, those that ask
// the player about money in GameUtilMoney.h.
namespace zk {
class BattleRecord;
}

namespace zk::GameUtil {

// ---- clock and times
std::int64_t getTimer(); // milliseconds since 1970
double getTimerS();      // seconds with fractions
struct CountTime {
    int day = 0, h = 0, m = 0, s = 0;
};
CountTime getCountTimeData(std::int64_t endTime);                 // what is left, all 0 once it has come
std::optional<std::string> getCountTimeStr(std::int64_t endTime); // "01时02分05秒", nothing from the end on
std::optional<std::string> getCountTimeStr2(double seconds,
                                            bool steady = false); // "1小时2分5秒"; steady: the form above
std::string getTimerString(double seconds);                       // "01:02:05"
// Fills %Y %m %d %H %M %S. A number below a year is a duration, a larger one a moment in local time.
std::string timeFormat(std::string_view format, double seconds);
std::int64_t getZeroTime(std::int64_t seconds);   // the start of the local day
std::int64_t openTime2Time(const OpenTime& time); // -1 for one that is not told
// The next such moment ahead; days are 1 Monday to 7 Sunday.
std::optional<Date> getNextOpenTime(const std::vector<int>& days, int hour, int minute);
int getOpenServerDay(); // 1 on the day on which the server opened

// ---- numbers and texts
std::string getNumShow(double number);                               // 12345 gives "1.2万"
std::string getQMoneyNumShow(double number, bool digits = false);    // with digits "1.2w", which digit fonts can draw
std::string numToChineseNum(int number);                             // 105 gives "一百零五"
std::string stringToLenString(std::string_view text, double length); // cut or filled, so that columns align
struct Levels {
    int level = 0, transLevel = 0;
};
Levels getLvAndTransLv(int level);       // of a combined level
std::string getLevelStrByOne(int level); // 20060 gives "2转60级"
float getStringWidth(std::string_view text, float size);
std::string getStringByWidth(std::string_view text, float width, float size); // its longest start that fits

// ---- money held
std::int64_t getGoldCount();
std::int64_t getBindGoldCount();
std::int64_t getTaelCount();
std::int64_t getAllColdCount(); // gold and bound gold
std::int64_t getGoldCountByType(int currency);

// ---- items
std::string getItemIcon(ItemId itemId, std::string_view icon = {}); // its picture
std::optional<int> getQuality(const ItemData& item);                // of growth equipment at its growth count
int getConfigQuality(ItemId itemId);
std::string getBorderSkin(int quality);
std::string getTipsBgByQuality(int quality);
int getItemProp(ItemId itemId); // the property that a currency item stands for, 0 for others
bool isMyCareerItem(ItemId itemId);
std::vector<Reward> mergeItems(const std::vector<Reward>& rewards); // equal ones added up, in order of first sight
constexpr int getGemLevel(ItemId itemId) { return int(itemId & 0xFF); }

// Words of the search menus.
std::string getEquipPosName(ItemId code);
std::string getEquipPosKey(ItemId code); // "weapon", under which level records keep a slot's attributes
std::string getSoldierEquipPosName(ItemId code);
std::string getEquipTypeName(int career);
std::string getEquiptLevelStr(int level); // 40 gives "4阶", 0 "不限"

// ---- attributes
std::string getAttrNameByKey(int key, bool brief = false);
std::string getPropName(int key);                           // of a currency or an item too
std::string getPropIcon(int key);                           // empty when it has none
std::string getPropAdd(const ItemAttr& attr);               // "攻击 +120"
std::string getAttrValueByKey(int key, std::int64_t value); // without the "%"
std::vector<ItemAttr> combineProp(std::vector<ItemAttr> list,
                                  const std::vector<ItemAttr>& entries); // equal keys add up
// Combat power. Percentages count the points that they add to the battle attributes of their wearer.
double getPowerByAttr(const std::vector<ItemAttr>& attrs, bool worn = true, const BattleRecord* battle = nullptr);
double getEquipPower(const ItemData& item);

// ---- colours of qualities: set 1 for any ground, 2 for light windows, 3 for dark tips
Color getQualityRGB(int quality, int set = 1);
std::string getQualityRGBString(int quality, int set = 1);
std::string getQualityColorName(int quality);
Color parseColor3b(std::string_view text); // white for what is no colour
std::string parseColor3bString(Color color);

// ---- players and servers
int getServerId(std::string_view playerId);
std::string getServerPrefix(int serverId); // 10012 gives "S12"
std::string getServerAndName(std::string_view playerId, std::string_view name);
std::string getCareerName(int career);
std::string getCareerImage(int career); // the portrait
std::uint32_t getHumanObjType(int career);
struct XianYuanBadge {
    std::string image;
    int step = 0; // 1 to 10 under each title, 0 for no badge
};
XianYuanBadge getXianYuanImage(int level);
std::string getSkillIcon(std::string_view icon);

} // namespace zk::GameUtil
