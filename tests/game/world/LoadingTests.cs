/*
 * Checks that a farm still opens after the configuration has changed or its stored records are
 * damaged. Most tests prepare the running farm, restart it and inspect what was restored. A
 * changed configuration is passed to Restart, which keeps the current state of the farm. Tests
 * that edit the storage directly use RestartAfterCrash instead, because saving the farm on closing
 * would overwrite the edited record. ReplaceInRecord and RestartWithOnlyRecord prepare such
 * records.
 */
using System.Text.RegularExpressions;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests loading a stored farm after the game or its balance data has changed.</summary>
public sealed class LoadingTests : IDisposable
{
    private const string PlayerKey = "player";
    /// <summary>
    /// If this flag is false, the next start discards the player record, even if it could be read.
    /// </summary>
    private const string PlayerFormatKey = "didPlayerDataMigrateToV2";
    private const string WorldKey = "worlddatakey";
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>A new farm consists of 3 × 3 tiles with two tomatoes. The adjacent tiles are for sale.</summary>
    [Theory]
    [InlineData(7, 2, 3, 2)]
    [InlineData(8, 2, 4, 3)]
    public void ANewFarmIsInTheCenterOfTheBoard(int boardSize, int firstBoughtRow, int rowOfFirstTomato, int rowOfSecondTomato)
    {
        using var farm = new RunningFarm(config => config.grid.gridSize = new IntVector2(boardSize, boardSize));
        var tiles = farm.Pool.GetGroup(GameMatcher.Tile).Entities;
        Assert.Equal(boardSize * boardSize, tiles.Length);
        Assert.All(tiles, entity =>
        {
            var tile = entity.tile.data;
            // The distances of row and column are added, so diagonal tiles are not for sale. With
            // bought rows 2 to 4, the tile (1, 3) has distance 1 and is for sale, but (1, 1) has
            // distance 2 and is not.
            var distance = GetDistance(tile.position.x) + GetDistance(tile.position.y);
            Assert.Equal(distance == 0, tile.isBought);
            Assert.Equal(distance <= 1, tile.isUnlocked);
        });
        Assert.True(farm[rowOfFirstTomato, rowOfFirstTomato]!.hasCrop);
        Assert.True(farm[rowOfSecondTomato, rowOfSecondTomato]!.hasCrop);

        // The distance of a row or column from the bought ones.
        int GetDistance(int row) => Math.Max(0, Math.Max(firstBoughtRow - row, row - (firstBoughtRow + 2)));
    }

    /// <summary>The board has 7 × 7 tiles, and gets an additional row or column on each side.</summary>
    [Fact]
    public void AFarmMovesToTheCenterOfALargerBoard()
    {
        // The tomato moves off the diagonal, so a restart that confuses x and y would be noticed.
        _farm.Drop(_farm[3, 3]!, 4, 2);
        _farm.Restart(configureBalance: EnlargeBoard);
        // The board grows from 7 to 9 tiles, so each position shifts by (9 - 7) / 2 = 1.
        Assert.True(_farm[4 + 1, 2 + 1]!.hasCrop);
        Assert.True(_farm[2 + 1, 2 + 1]!.hasCrop);

        // The nine bought tiles begin at (3, 3), and the adjacent ones are for sale.
        var tiles = _farm.Pool.grid.tiles;
        Assert.True(tiles[3, 3].tile.data.isBought);
        Assert.True(tiles[2, 3].tile.data.isUnlocked);
        Assert.False(tiles[0, 0].tile.data.isUnlocked);

        // The prices rise with the distance from the centre, (4, 4).
        Assert.Equal([100, 200, 400], [tiles[6, 2].tile.data.price, tiles[7, 4].tile.data.price, tiles[8, 0].tile.data.price]);
    }

    [Fact]
    public void AllItemsMoveWithTheFarm()
    {
        // The items below lie outside the nine tiles that a new farm owns, so the whole board is
        // bought first.
        _farm.BuyAllTiles();
        _farm.AddAnimalPen("cow", x: 0, y: 0);
        _farm.AddBuilding("bakery", x: 4, y: 4);
        _farm.AddDecoration("gnome", x: 6, y: 0);
        CropUtils.CreateUnidentifiedCropEntity(
            _farm.Pool, new IntVector2(0, 6), CropUtils.CreateUnidentifiedCropData(1), isVisible: true);
        _farm.Restart(configureBalance: EnlargeBoard);
        Assert.Equal(new IntVector2(1, 1), GetPosition(GameMatcher.Animal));
        Assert.Equal(new IntVector2(5, 5), GetPosition(GameMatcher.Building));
        Assert.Equal(new IntVector2(7, 1), GetPosition(GameMatcher.Decoration));
        Assert.Equal(new IntVector2(1, 7), GetPosition(GameMatcher.UnidentifiedCrop));

        // Requiring a single entity also shows that the move has neither lost nor duplicated the
        // item.
        IntVector2 GetPosition(Matcher itemKind) => Assert.Single(_farm.Pool.GetGroup(itemKind).Entities).gridElement.origin;
    }

    [Fact]
    public void TheBoardNeverShrinks()
    {
        // The size is read before the restart, because the configuration contains the smaller one
        // afterwards.
        var originalSize = _farm.Config.grid.gridSize;
        _farm.BuyAllTiles();
        // The tomato goes to the last tile, which a board of 5 × 5 would cut off.
        _farm.Drop(_farm[3, 3]!, 6, 6);
        var smallerSize = new IntVector2(5, 5);
        _farm.Restart(configureBalance: config => config.grid.gridSize = smallerSize);
        Assert.True(_farm[6, 6]!.hasCrop);
        Assert.Equal(originalSize, _farm.Pool.gridEntity!.gridConfig.gridSize);

        // The balance data is shared, so loading a farm must not change it.
        Assert.Equal(smallerSize, _farm.Config.grid.gridSize);
    }

    [Fact]
    public void RemovedKindsOfItemsDisappear()
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("eggplant", level: 2, x: 1, y: 0);
        _farm.AddDecoration("gnome", x: 4, y: 0);
        // The bakery itself stays in the configuration. Only the finished goods inside it have to
        // disappear.
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4).building.data;
        bakery.readyRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        bakery.readyAmount = 3;
        _farm.Player.products["bread"] = new ProductData { id = "bread", amount = 3 };
        // The wheat is the counterpart to the bread: its product still exists, so the player must
        // keep it.
        _farm.Player.products["wheat"] = new ProductData { id = "wheat", amount = 3 };

        _farm.Restart(configureBalance: static config =>
        {
            config.crops.Remove("eggplant");
            config.decoration.Remove("gnome");
            config.products.Remove("bread");
        });
        Assert.Null(_farm[1, 0]);
        Assert.Null(_farm[4, 0]);
        Assert.Null(_farm[4, 4]!.building.data.readyRecipe);
        Assert.Equal(0, _farm[4, 4]!.building.data.readyAmount);
        Assert.Equal(["wheat"], _farm.Player.products.Keys);
    }

    [Fact]
    public void ItemsAboveANewMaximumLevelAreLoweredToIt()
    {
        _farm.BuyAllTiles();
        // Level 4 exceeds the new maximum by one, and the cow below exceeds its maximum by two.
        // Both must end at the maximum and not be removed.
        _farm.AddCrop("tomato", level: 4, x: 0, y: 0);
        _farm.AddAnimalPen("cow", x: 0, y: 4, level: 3);
        _farm.Restart(configureBalance: static config =>
        {
            config.crops["tomato"] = config.crops["tomato"] with { maxLevel = 3 };
            config.animals["cow"] = config.animals["cow"] with { maxLevel = 1 };
        });
        Assert.Equal(3, _farm[0, 0]!.crop.data.level);
        Assert.Equal(1, _farm[0, 4]!.animal.data.level);
    }

    [Theory]
    [InlineData("tomato", 3, true)]
    [InlineData("tomato", 4, false)]
    [InlineData("tomato", 0, false)]
    [InlineData("eggplant", 2, false)]
    public void AChallengeRemainsOnlyIfItsCropsCanBeGrown(string cropId, int cropLevel, bool isExpectedToRemain)
    {
        // The challenge lasts from today until tomorrow, so its dates give the restart no reason
        // to replace it. Only the crop and its level can decide.
        var today = Nexo.Clock.Now.Date;
        _farm.Player.dailyChallenge = new DailyChallenge
        {
            startDate = today,
            endDate = today.AddDays(1),
            isCompleted = true,
            orders = [new DailyChallengeOrder { type = cropId, level = cropLevel }],
        };
        // The same change applies to each case. Level 3 is then the highest possible one for a
        // tomato, 4 is above it, 0 is below the first level, and the eggplant no longer exists.
        _farm.Restart(configureBalance: static config =>
        {
            config.crops["tomato"] = config.crops["tomato"] with { maxLevel = 3 };
            config.crops.Remove("eggplant");
        });

        // A new challenge would not be completed yet.
        Assert.Equal(isExpectedToRemain, _farm.Player.dailyChallenge is { isCompleted: true });
    }

    [Fact]
    public void ItemsWithoutAPositionAreRemoved()
    {
        // Saving brings the world data up to date, so that the test can add to it and write it as
        // a record.
        PlayerUtils.Save();
        var world = _farm.GameData.world!;
        // The kind and level are valid, so only the position outside the board can be the reason
        // for the removal.
        world.crops.Add(new CropGridData { id = "tomato", level = 2, gridPosition = new IntVector2(-1, -1) });
        GameServices.GetDB().SetString(WorldKey, Nexo.RecordJson.Write(world), flush: true);
        _farm.RestartAfterCrash();

        // Only the two tomatoes of a new farm are left.
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
    }

    [Theory]
    [InlineData(0, 7)]
    [InlineData(40, 0)]
    public void ATileOutsideTheBoardReturnsToItsPosition(int x, int y)
    {
        // Column 7 is just beyond the last index, 6, and row 40 is far beyond it. Neither may
        // enlarge the board, and the tile must return to (3, 3) still bought.
        _farm.Pool.grid.tiles[3, 3].tile.data.position = new IntVector2(x, y);
        _farm.Restart();
        Assert.Equal(new IntVector2(7, 7), _farm.Pool.gridEntity!.gridConfig.gridSize);
        Assert.True(_farm.Pool.grid.tiles[3, 3].tile.data.isBought);
    }

    /// <summary>The gnome is in the corner of the board, and becomes as large as the pond, which covers 2 × 2 tiles.</summary>
    [Fact]
    public void AnItemThatNoLongerFitsIsMoved()
    {
        _farm.BuyAllTiles();
        _farm.AddDecoration("gnome", x: 6, y: 6);
        _farm.AddDecoration("pond", x: 0, y: 0);
        // The gnome takes over the configuration of the pond but keeps its own id. At (6, 6), it
        // would now need row and column 7, which do not exist.
        _farm.Restart(configureBalance: static config => config.decoration["gnome"] = config.decoration["pond"] with { id = "gnome" });
        var decorations = _farm.Pool.GetGroup(GameMatcher.Decoration).Entities;
        var gnome = Assert.Single(decorations, static decoration => decoration.decoration.data.id == "gnome");
        var origin = gnome.gridElement.origin;
        // The cell diagonally opposite the origin must also hold the gnome, which shows that it
        // occupies its new size within the board.
        Assert.Same(gnome, _farm[origin.x + 1, origin.y + 1]);
    }

    /// <summary>Buildings of the first version have level 0. A recipe that was in progress is completed, and makes three loaves.</summary>
    [Fact]
    public void BuildingsOfTheFirstVersionGetALevelAndFinishedProducts()
    {
        _farm.BuyAllTiles();
        var oldBakery = _farm.AddBuilding("bakery", x: 4, y: 4, level: 0).building.data;
        // The recipe is still in progress when the farm restarts. Loading has to turn it into
        // finished goods and clear the active recipe.
        oldBakery.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        oldBakery.activeAmount = 2;
        _farm.Restart();
        var restoredBakery = _farm[4, 4]!.building.data;
        Assert.Equal(1, restoredBakery.level);
        Assert.Equal(3, restoredBakery.readyAmount);
        Assert.Equal(0, restoredBakery.activeAmount);
        Assert.Null(restoredBakery.activeRecipe);
    }

    /// <summary>The record has the format that players have stored, so later versions must be able to read it.</summary>
    [Fact]
    public void AStoredPlayerRecordCanBeRead()
    {
        // The record contains only some of the values, so reading it must also cope with the
        // absence of the others.
        RestartWithOnlyRecord(PlayerFormatKey, PlayerKey, """
            {"softCurrency": 1234, "xpLevel": 7, "products": {"wheat": {"id": "wheat", "amount": 5}},
            "takenGifts": ["1"], "begunPurchases": ["pack"], "hasRemoveAds": true, "hasPermanentSeedBoost": true,
            "hasPermanentHarvestBoost": true, "permanentHarvestMultiplier": 4, "permanentTimeBoost": 2,
            "hasStarterPack": true, "hasBoosterPack": true}
            """);
        var player = _farm.Player;
        Assert.Equal(1234, player.softCurrency);
        Assert.Equal(7, player.xpLevel);
        Assert.Equal(5, player.products["wheat"].amount);
        Assert.Equal("1", Assert.Single(player.takenGifts));
        Assert.Equal("pack", Assert.Single(player.begunPurchases));
        Assert.True(player.hasRemoveAds);
        Assert.True(player.hasPermanentSeedBoost);
        Assert.True(player.hasPermanentHarvestBoost);
        Assert.Equal(4, player.permanentHarvestMultiplier);
        Assert.Equal(2, player.permanentTimeBoost);
        Assert.True(player.hasStarterPack);
        Assert.True(player.hasBoosterPack);
    }

    /// <summary>The record has the format that players have stored, so later versions must be able to read it.</summary>
    [Fact]
    public void AStoredFarmRecordCanBeRead()
    {
        // All 49 tiles are bought, so the items can keep their positions near the edges. In this
        // string, only triple braces insert a value, and the braces of the JSON remain text.
        var tiles =
            from x in Enumerable.Range(0, 7)
            from y in Enumerable.Range(0, 7)
            select $$$"""{"position": {"x": {{{x}}}, "y": {{{y}}}}, "isBought": true}""";
        RestartWithOnlyRecord("didWorldDataMigrateToV2", WorldKey, $$$"""
            {"tiles": [{{{string.Join(", ", tiles)}}}],
            "crops": [{"id": "tomato", "level": 4, "gridPosition": {"x": 0, "y": 1}}],
            "unidentifiedCrops": [{"id": "unidentified", "level": 2, "gridPosition": {"x": 1, "y": 1}}],
            "buildings": [{"id": "bakery", "level": 2, "gridPosition": {"x": 4, "y": 3}}],
            "animals": [{"id": "cow", "level": 3, "gridPosition": {"x": 0, "y": 4}}],
            "decorations": [{"id": "gnome", "gridPosition": {"x": 6, "y": 1}}]}
            """);
        Assert.True(_farm.Pool.grid.tiles[6, 6].tile.data.isBought);
        // Each item is looked up at its stored position, so an item that had been moved or dropped
        // while loading would fail here.
        Assert.Equal(4, _farm[0, 1]!.crop.data.level);
        Assert.Equal(2, _farm[1, 1]!.unidentifiedCrop.data.level);
        Assert.Equal(2, _farm[4, 3]!.building.data.level);
        Assert.Equal(3, _farm[0, 4]!.animal.data.level);
        Assert.Equal("gnome", _farm[6, 1]!.decoration.data.id);
    }

    [Fact]
    public void AFarmRecordWithoutDecorationsAndAnimalsCanBeRead()
    {
        _farm.Player.softCurrency = 777;
        PlayerUtils.Save();
        // The lists are removed completely, not just emptied, so the reader finds no such
        // property.
        ReplaceInRecord(WorldKey, "\"decorations\":[],", "");
        ReplaceInRecord(WorldKey, "\"animals\":[],", "");
        _farm.RestartAfterCrash();
        // The message shows that the missing list was noticed and added. The amount of gold and
        // the two tomatoes show that the rest was not replaced by a new game.
        Assert.Contains("Added animals for saved user data", _farm.Log);
        Assert.Equal(777, _farm.Player.softCurrency);
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
    }

    [Fact]
    public void APlayerRecordOfTheFirstFormatIsReplacedByANewOne()
    {
        _farm.Player.softCurrency = 777;
        PlayerUtils.Save();
        // The record itself stays intact with its 777 gold. The flag alone must cause the
        // replacement.
        GameServices.GetDB().SetBool(PlayerFormatKey, false, flush: true);
        _farm.RestartAfterCrash();
        Assert.NotEqual(777, _farm.Player.softCurrency);
    }

    [Fact]
    public void AFarmRecordWithoutTilesIsReplacedByANewFarm()
    {
        // The record has an empty list of tiles, and lacks the lists of decorations and animals.
        GameServices.GetDB().SetString(WorldKey, "{\"tiles\":[],\"crops\":[]}", flush: true);
        // Loading directly shows that missing lists become empty ones instead of null, and that a
        // full board is created. The restart below then checks the same record in the running
        // game.
        var world = WorldUtils.Load()!;
        Assert.Empty(world.decorations);
        Assert.Empty(world.animals);
        Assert.Equal(7 * 7, world.tiles.Count);

        _farm.RestartAfterCrash();
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Equal(3 * 3, _farm.Pool.GetGroup(GameMatcher.Tile).Entities.Count(static tile => tile.tile.data.isBought));
    }

    /// <summary>
    /// Each record is well-formed JSON but contains an impossible value. The last one has no bought tiles, so it is replaced by a new farm,
    /// which has only two crops.
    /// </summary>
    [Theory]
    [InlineData(PlayerKey, "\"activeOrders\":[", "\"activeOrders\":[null,", 3)]
    [InlineData(PlayerKey, "\"products\":{", "\"products\":{\"wheat\":null,", 3)]
    [InlineData(PlayerKey, "\"products\":{", "\"products\":{\"wheat\":1,", 3)]
    [InlineData(PlayerKey, "\"seedBoostTimer\":0.0", "\"seedBoostTimer\":1e30", 3)]
    [InlineData(PlayerKey, "\"dailyChallenge\":null", "\"dailyChallenge\":{}", 3)]
    [InlineData(WorldKey, "\"crops\":[", "\"crops\":[null,{},", 3)]
    [InlineData(WorldKey, "\"tiles\":[", "\"tiles\":[null,{\"position\":{\"x\":2000000000}},", 3)]
    [InlineData(WorldKey, "\"isBought\":true", "\"isBought\":false", 2)]
    public void TheFarmOpensDespiteADamagedRecord(string recordKey, string originalJson, string damagedJson, int expectedCropCount)
    {
        // This amount shows that the player record was repaired and not replaced, as a new player
        // would not have it.
        _farm.Player.softCurrency = 777;
        // The third tomato distinguishes a repaired farm, with three crops, from a new one, with
        // two.
        _farm.AddCrop("tomato", level: 2, x: 4, y: 4);
        PlayerUtils.Save();
        ReplaceInRecord(recordKey, originalJson, damagedJson);
        _farm.RestartAfterCrash();
        Assert.Equal(777, _farm.Player.softCurrency);
        Assert.Equal(expectedCropCount, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Contains(_farm.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought);
    }

    [Theory]
    [InlineData("0", true)]
    [InlineData("[]", false)]
    public void AnOrderRemainsOnlyIfItsRewardCanBeRead(string rewardJson, bool isExpectedToRemain)
    {
        // The reward is found by its digits, so the number must not occur elsewhere in the player
        // record, where it would be replaced as well.
        const int OriginalReward = 4711;
        _farm.Player.orders.activeOrders[0].rewardGold = OriginalReward;
        PlayerUtils.Save();
        ReplaceInRecord(PlayerKey, $"{OriginalReward}", rewardJson);
        // The orders are counted before the restart, because the player data is read again from
        // the record. A reward of 0 is still a number, so that order stays, but a list makes its
        // order unreadable and only that order is dropped.
        var originalCount = _farm.Player.orders.activeOrders.Count;
        _farm.RestartAfterCrash();
        Assert.Equal(isExpectedToRemain ? originalCount : originalCount - 1, _farm.Player.orders.activeOrders.Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void LandIsForSaleOnlyNextToBoughtLand(bool isNeighbourBought)
    {
        // The board consists of two tiles. The first one does not exist yet.
        var boardSize = new IntVector2(1, 2);
        var neighbour = new TileData { isBought = isNeighbourBought };
        // The array has one row and two columns: nothing at (0, 0), the neighbour at (0, 1). The
        // answer for (0, 0) must come from the neighbour alone.
        var isForSale = WorldUtils.IsTileUnlocked(boardSize, new[,] { { null, neighbour } }, position: IntVector2.zero);
        Assert.Equal(isNeighbourBought, isForSale);
    }

    /// <summary>
    /// Replaces a value of the saved farm with an empty list, which is invalid there. The patterns match the value and capture the text
    /// before and after it. The game repairs each of these values.
    /// </summary>
    [Theory]
    [InlineData("""("id":)"tomato"(,"level":4)""")]
    [InlineData("""("id":"tomato","level":4.*?"gridPosition":{"x":)4""")]
    [InlineData("""("id":)"unidentified"(,)""")]
    [InlineData("""("id":"gnome","gridPosition":){.*?}""")]
    [InlineData("""("position":){"x":4,"y":4}""")]
    [InlineData("""("position":{"x":4,"y":4}.*?"isBought":)true""")]
    public void AnInvalidValueDoesNotAffectOtherItems(string pattern)
    {
        // With the whole board bought, the last assertion also covers the damaged tile: its lost
        // position or purchase must be restored as well.
        _farm.BuyAllTiles();
        _farm.AddCrop("tomato", level: 4, x: 4, y: 4);
        _farm.AddDecoration("gnome", x: 4, y: 0);
        CropUtils.CreateUnidentifiedCropEntity(
            _farm.Pool, new IntVector2(0, 4), CropUtils.CreateUnidentifiedCropData(2), isVisible: true);
        PlayerUtils.Save();
        var storage = GameServices.GetDB();
        var json = storage.GetString(WorldKey, "")!;
        // The captured text is kept and the value between becomes a list: "id":"tomato","level":4
        // turns into "id":[],"level":4. A pattern without a second group inserts nothing there,
        // and only the first match is replaced.
        var damagedJson = new Regex(pattern).Replace(json, static match => $"{match.Groups[1]}[]{match.Groups[2]}", count: 1);
        // A pattern that matches nothing would leave the record intact, and the test would pass
        // without testing anything.
        Assert.NotEqual(json, damagedJson);

        storage.SetString(WorldKey, damagedJson, flush: true);
        _farm.RestartAfterCrash();

        // The three new items, and the two tomatoes of a new farm.
        Assert.Equal(5, _farm.Pool.GetGroup(GameMatcher.GridElement).Entities.Count(static item => !item.isDestroy));
        var tiles = _farm.Pool.GetGroup(GameMatcher.Tile).Entities;
        // A tile whose position is unreadable must not be lost, so the count stays at 49.
        Assert.Equal(7 * 7, tiles.Length);
        Assert.All(tiles, static tile => Assert.True(tile.tile.data.isBought));
    }

    [Fact]
    public void TheTimeOfSavingIsRestoredExactly()
    {
        PlayerUtils.Save();
        var savedTime = _farm.GameData.world!.savedTime;
        // Comparing two DateTime values ignores their kind, so the kind needs its own assertion.
        Assert.Equal(DateTimeKind.Local, savedTime.Kind);
        // The time is read back from the stored record, so a format that drops fractions of a
        // second would fail here.
        Assert.Equal(savedTime, SavedGame.ReadWorld()!.savedTime);
        Assert.Equal(_farm.Host.Now.UtcDateTime, savedTime.ToUniversalTime());
    }

    /// <summary>
    /// Two more rows and columns than the usual 7 × 7 leave one on each side, so the farm can be
    /// centred exactly.
    /// </summary>
    private static void EnlargeBoard(ConfigData config) => config.grid.gridSize = new IntVector2(9, 9);

    /// <summary>Replaces a part of a stored record.</summary>
    private static void ReplaceInRecord(string recordKey, string oldJson, string newJson)
    {
        var storage = GameServices.GetDB();
        var record = storage.GetString(recordKey, "")!;
        // Without this check, a change of the record format would turn the replacement into a step
        // without effect, and tests would pass on an undamaged record.
        Assert.Contains(oldJson, record, StringComparison.Ordinal);
        // Each occurrence is replaced, not just the first. For example, changing "isBought" from
        // true to false affects all bought tiles at once.
        storage.SetString(recordKey, record.Replace(oldJson, newJson, StringComparison.Ordinal), flush: true);
    }

    /// <summary>Restarts the farm after deleting everything in the storage except the given record.</summary>
    /// <param name="formatKey">The key of the flag that says that the record has the current format.</param>
    private void RestartWithOnlyRecord(string formatKey, string recordKey, string json)
    {
        var storage = GameServices.GetDB();
        storage.DeleteAll();
        // The flag must accompany the record, which would otherwise count as one of the first
        // format and be replaced. It is written together with the record by the flush in the next
        // call.
        storage.SetBool(formatKey, true, flush: false);
        storage.SetString(recordKey, json, flush: true);
        _farm.RestartAfterCrash();
    }
}
