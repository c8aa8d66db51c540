using System.Text.RegularExpressions;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests loading a stored farm after the game or its balance data has changed.</summary>
public sealed class LoadingTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData(7, 2, 3, 2)]
    [InlineData(8, 2, 4, 3)]
    public void ANewFarmIsInTheCenterOfTheBoard(int size, int firstBought, int firstTomato, int secondTomato)
    {
        using var farm = new RunningFarm(config => config.grid.gridSize = new IntVector2(size, size));
        var tiles = farm.Pool.GetGroup(GameMatcher.Tile).Entities.Select(static e => e.tile.data).ToArray();
        bool IsWithin(TileData tile, int rings) =>
            tile.position.x >= firstBought - rings && tile.position.x <= firstBought + 2 + rings
            && tile.position.y >= firstBought - rings && tile.position.y <= firstBought + 2 + rings;
        Assert.Equal(size * size, tiles.Length);
        Assert.Equal(9, tiles.Count(static tile => tile.isBought));
        Assert.All(tiles, tile => Assert.Equal(IsWithin(tile, rings: 0), tile.isBought));
        Assert.Equal(21, tiles.Count(static tile => tile.isUnlocked));
        Assert.All(tiles.Where(static tile => tile.isUnlocked), tile => Assert.True(IsWithin(tile, rings: 1)));
        Assert.True(farm[firstTomato, firstTomato]!.hasCrop);
        Assert.True(farm[secondTomato, secondTomato]!.hasCrop);
    }

    [Fact]
    public void AFarmMovesToTheCenterOfALargerBoard()
    {
        _farm.Drop(_farm[3, 3]!, 4, 2);
        _farm.Restart(configureBalance: static config => config.grid.gridSize = new IntVector2(9, 9));
        Assert.True(_farm[5, 3]!.hasCrop);
        Assert.True(_farm[3, 3]!.hasCrop);

        var tiles = _farm.Pool.grid.tiles;
        Assert.True(tiles[3, 3].tile.data.isBought);
        Assert.True(tiles[2, 3].tile.data.isUnlocked);
        Assert.False(tiles[0, 0].tile.data.isUnlocked);
        Assert.Equal([100, 200, 400], [tiles[6, 2].tile.data.price, tiles[7, 4].tile.data.price, tiles[8, 0].tile.data.price]);
    }

    [Fact]
    public void AllItemsMoveWithTheFarm()
    {
        _farm.BuyAllTiles();
        var positions = new Dictionary<string, IntVector2> { ["cow"] = new(0, 0), ["bakery"] = new(4, 4), ["gnome"] = new(6, 0), ["strange seed"] = new(0, 6) };
        _farm.AddAnimalPen("cow", x: 0, y: 0);
        _farm.AddBuilding("bakery", x: 4, y: 4);
        _farm.AddDecoration("gnome", x: 6, y: 0);
        CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, positions["strange seed"], CropUtils.CreateUnidentifiedCropData(1), isVisible: true);
        _farm.Restart(configureBalance: static config => config.grid.gridSize = new IntVector2(9, 9));
        Assert.All(positions, entry => Assert.Equal(entry.Value + IntVector2.one, FindItem(entry.Key)?.gridElement.origin));

        Nexo.Entities.Entity? FindItem(string id) => _farm.Pool.GetGroup(id switch
        {
            "cow" => GameMatcher.Animal,
            "bakery" => GameMatcher.Building,
            "gnome" => GameMatcher.Decoration,
            _ => GameMatcher.UnidentifiedCrop,
        }).SingleEntity;
    }

    [Fact]
    public void TheBoardNeverShrinks()
    {
        _farm.BuyAllTiles();
        _farm.Drop(_farm[3, 3]!, 6, 6);
        _farm.Restart(configureBalance: static config => config.grid.gridSize = new IntVector2(5, 5));
        Assert.True(_farm[6, 6]!.hasCrop);
        Assert.Equal(new IntVector2(7, 7), _farm.Pool.gridEntity!.gridConfig.gridSize);
        Assert.Equal(new IntVector2(7, 7), _farm.Config.grid.gridSize);
    }

    [Fact]
    public void RemovedKindsOfItemsDisappearAndOthersRemain()
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("tomato", level: 4, x: 0, y: 0);
        _farm.AddCrop("eggplant", level: 2, x: 1, y: 0);
        _farm.AddAnimalPen("cow", x: 0, y: 4, level: 3);
        _farm.AddDecoration("gnome", x: 4, y: 0);
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4).building.data;
        bakery.readyRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        bakery.readyAmount = 3;
        _farm.Player.products["bread"] = new ProductData { id = "bread", amount = 3 };
        _farm.Player.products["wheat"] = new ProductData { id = "wheat", amount = 3 };

        _farm.Restart(configureBalance: static config =>
        {
            config.crops["tomato"] = config.crops["tomato"] with { maxLevel = 3 };
            config.animals["cow"] = config.animals["cow"] with { maxLevel = 1 };
            config.crops.Remove("eggplant");
            config.products.Remove("bread");
            config.decoration.Remove("gnome");
        });
        Assert.Equal(3, _farm[0, 0]!.crop.data.level);
        Assert.Equal(1, _farm[0, 4]!.animal.data.level);
        Assert.Null(_farm[1, 0]);
        Assert.Null(_farm[4, 0]);
        Assert.Null(_farm[4, 4]!.building.data.readyRecipe);
        Assert.Equal(0, _farm[4, 4]!.building.data.readyAmount);
        Assert.Equal(["wheat"], _farm.Player.products.Keys);
    }

    [Theory]
    [InlineData("tomato", 3, true)]
    [InlineData("tomato", 4, false)]
    [InlineData("tomato", 0, false)]
    [InlineData("eggplant", 2, false)]
    public void AChallengeRemainsOnlyIfItsCropsCanBeGrown(string crop, int level, bool remains)
    {
        var today = Nexo.Clock.Now.Date;
        _farm.Player.dailyChallenge = new DailyChallenge
        {
            startDate = today,
            endDate = today.AddDays(1),
            isCompleted = true,
            orders = [new DailyChallengeOrder { type = crop, level = level }],
        };
        _farm.Restart(configureBalance: static config =>
        {
            config.crops["tomato"] = config.crops["tomato"] with { maxLevel = 3 };
            config.crops.Remove("eggplant");
        });
        Assert.Equal(remains, _farm.Player.dailyChallenge is { isCompleted: true });
    }

    [Fact]
    public void ItemsWithoutAPositionAreRemovedAndLargerItemsAreMoved()
    {
        _farm.BuyAllTiles();
        _farm.AddDecoration("gnome", x: 6, y: 6);
        _farm.AddDecoration("pond", x: 0, y: 0);
        PlayerUtils.Save();
        _farm.GameData.world!.crops.Add(new CropGridData { id = "tomato", level = 2, gridPosition = new IntVector2(-1, -1) });
        GameServices.GetDB().SetString("worlddatakey", Nexo.RecordJson.Write(_farm.GameData.world), flush: true);
        _farm.RestartAfterCrash();
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);

        _farm.Restart(configureBalance: static config => config.decoration["gnome"] = config.decoration["pond"] with { id = "gnome" });
        var gnome = Assert.Single(_farm.Pool.GetGroup(GameMatcher.Decoration).Entities, static e => e.decoration.data.id == "gnome");
        var origin = gnome.gridElement.origin;
        Assert.Same(gnome, _farm[origin.x + 1, origin.y + 1]);
    }

    [Fact]
    public void BuildingsOfTheFirstVersionGetALevelAndFinishedProducts()
    {
        _farm.BuyAllTiles();
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4, level: 0).building.data;
        bakery.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        bakery.activeAmount = 2;
        _farm.Restart();
        var restored = _farm[4, 4]!.building.data;
        Assert.Equal(1, restored.level);
        Assert.Equal(3, restored.readyAmount);
        Assert.Equal(0, restored.activeAmount);
        Assert.Null(restored.activeRecipe);
    }

    [Fact]
    public void PurchasesRemainAfterAnUpdate()
    {
        RestartWithRecord("didPlayerDataMigrateToV2", "player", """
            {"softCurrency": 1234, "xpLevel": 7, "products": {"wheat": {"id": "wheat", "amount": 5}}, "takenGifts": ["1"], "begunPurchases": ["pack"],
            "hasRemoveAds": true, "hasPermanentSeedBoost": true, "hasPermanentHarvestBoost": true, "permanentHarvestMultiplier": 4, "permanentTimeBoost": 2,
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

    [Fact]
    public void LandAndItemsRemainAfterAnUpdate()
    {
        var tiles = Enumerable.Range(0, 49).Select(static i => $$$"""{"position": {"x": {{{i / 7}}}, "y": {{{i % 7}}}}, "isBought": true}""");
        RestartWithRecord("didWorldDataMigrateToV2", "worlddatakey", $$$"""
            {"tiles": [{{{string.Join(", ", tiles)}}}],
            "crops": [{"id": "tomato", "level": 4, "gridPosition": {"x": 0, "y": 1}}],
            "unidentifiedCrops": [{"id": "unidentified", "level": 2, "gridPosition": {"x": 1, "y": 1}}],
            "buildings": [{"id": "bakery", "level": 2, "gridPosition": {"x": 4, "y": 3}}],
            "animals": [{"id": "cow", "level": 3, "gridPosition": {"x": 0, "y": 4}}],
            "decorations": [{"id": "gnome", "gridPosition": {"x": 6, "y": 1}}]}
            """);
        Assert.True(_farm.Pool.grid.tiles[6, 6].tile.data.isBought);
        Assert.Equal(4, _farm[0, 1]!.crop.data.level);
        Assert.Equal(2, _farm[1, 1]!.unidentifiedCrop.data.level);
        Assert.Equal(2, _farm[4, 3]!.building.data.level);
        Assert.Equal(3, _farm[0, 4]!.animal.data.level);
        Assert.Equal("gnome", _farm[6, 1]!.decoration.data.id);
    }

    /// <summary>Records of the first versions had no migration flag, no decorations and no animals.</summary>
    [Fact]
    public void OldRecordsAreMigratedOrReplaced()
    {
        var storage = GameServices.GetDB();
        _farm.Player.softCurrency = 777;
        PlayerUtils.Save();
        var world = storage.GetString("worlddatakey", "")!;
        storage.SetString("worlddatakey", world.Replace("\"decorations\":[],", "").Replace("\"animals\":[],", ""), flush: true);
        _farm.RestartAfterCrash();
        Assert.Contains("Added animals for saved user data", _farm.Log);
        Assert.Equal(777, _farm.Player.softCurrency);
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);

        GameServices.GetDB().SetBool("didPlayerDataMigrateToV2", false, flush: true);
        _farm.RestartAfterCrash();
        Assert.NotEqual(777, _farm.Player.softCurrency);
    }

    [Fact]
    public void AnEmptyRecordIsReplacedByANewFarm()
    {
        GameServices.GetDB().SetString("worlddatakey", "{\"tiles\":[],\"crops\":[]}", flush: true);
        var world = WorldUtils.Load()!;
        Assert.Empty(world.decorations);
        Assert.Empty(world.animals);
        Assert.Equal(49, world.tiles.Count);

        _farm.RestartAfterCrash();
        Assert.Equal(2, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Equal(9, _farm.Pool.GetGroup(GameMatcher.Tile).Entities.Count(static e => e.tile.data.isBought));
    }

    /// <summary>Each record is well-formed JSON but contains an impossible value.</summary>
    [Theory]
    [InlineData("player", "\"activeOrders\":[", "\"activeOrders\":[null,", 3)]
    [InlineData("player", "\"products\":{", "\"products\":{\"wheat\":null,", 3)]
    [InlineData("player", "\"products\":{", "\"products\":{\"wheat\":1,", 3)]
    [InlineData("player", "\"seedBoostTimer\":0.0", "\"seedBoostTimer\":1e30", 3)]
    [InlineData("player", "\"dailyChallenge\":null", "\"dailyChallenge\":{}", 3)]
    [InlineData("worlddatakey", "\"crops\":[", "\"crops\":[null,{},", 3)]
    [InlineData("worlddatakey", "\"tiles\":[", "\"tiles\":[null,{\"position\":{\"x\":2000000000}},", 3)]
    [InlineData("worlddatakey", "\"isBought\":true", "\"isBought\":false", 2)]
    public void TheFarmOpensDespiteADamagedRecord(string key, string original, string damaged, int crops)
    {
        _farm.Player.softCurrency = 777;
        _farm.AddCrop("tomato", level: 2, x: 4, y: 4);
        PlayerUtils.Save();
        var storage = GameServices.GetDB();
        var json = storage.GetString(key, "")!;
        Assert.Contains(original, json);

        storage.SetString(key, json.Replace(original, damaged), flush: true);
        _farm.RestartAfterCrash();
        Assert.Equal(777, _farm.Player.softCurrency);
        Assert.Equal(crops, _farm.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Contains(_farm.Pool.GetGroup(GameMatcher.Tile).Entities, static e => e.tile.data.isBought);
    }

    /// <summary>A reward of 0 is valid, but an order is removed if its reward cannot be read.</summary>
    [Theory]
    [InlineData("0", true)]
    [InlineData("[]", false)]
    public void AnOrderRemainsOnlyIfItsRewardCanBeRead(string gold, bool remains)
    {
        _farm.Player.orders.activeOrders[0].rewardGold = 4711;
        PlayerUtils.Save();
        var storage = GameServices.GetDB();
        storage.SetString("player", storage.GetString("player", "")!.Replace("4711", gold), flush: true);
        var orders = _farm.Player.orders.activeOrders.Count;
        _farm.RestartAfterCrash();
        Assert.Equal(remains ? orders : orders - 1, _farm.Player.orders.activeOrders.Count);
    }

    [Fact]
    public void LandIsForSaleOnlyNextToBoughtLand()
    {
        bool IsForSale(TileData beside) => WorldUtils.IsTileUnlocked(new IntVector2(1, 2), new[,] { { null, beside } }, IntVector2.zero);
        Assert.True(IsForSale(new TileData { isBought = true }));
        Assert.False(IsForSale(new TileData()));
    }

    /// <summary>The game replaces each invalid value with a valid one.</summary>
    [Theory]
    [InlineData("""("id":)"tomato"(,"level":4)""")]
    [InlineData("""("id":"tomato","level":4.*?"gridPosition":{"x":)4""")]
    [InlineData("""("id":)"unidentified"(,)""")]
    [InlineData("""("id":"gnome","gridPosition":){.*?}""")]
    [InlineData("""("position":){"x":4,"y":4}""")]
    [InlineData("""("position":{"x":4,"y":4}.*?"isBought":)true""")]
    public void AnInvalidValueDoesNotAffectOtherItems(string pattern)
    {
        _farm.BuyAllTiles();
        _farm.AddCrop("tomato", level: 4, x: 4, y: 4);
        _farm.AddDecoration("gnome", x: 4, y: 0);
        CropUtils.CreateUnidentifiedCropEntity(_farm.Pool, new IntVector2(0, 4), CropUtils.CreateUnidentifiedCropData(2), isVisible: true);
        PlayerUtils.Save();
        var storage = GameServices.GetDB();
        var json = storage.GetString("worlddatakey", "")!;
        var damagedJson = new Regex(pattern).Replace(json, static match => $"{match.Groups[1]}[]{match.Groups[2]}", 1);
        Assert.NotEqual(json, damagedJson);

        storage.SetString("worlddatakey", damagedJson, flush: true);
        _farm.RestartAfterCrash();
        Assert.Equal(5, _farm.Pool.GetGroup(GameMatcher.GridElement).Entities.Count(static e => !e.isDestroy));
        Assert.All(_farm.Pool.GetGroup(GameMatcher.Tile).Entities, static e => Assert.True(e.tile.data.isBought));
        Assert.Equal(49, _farm.Pool.GetGroup(GameMatcher.Tile).Count);
    }

    [Fact]
    public void TheTimeOfSavingIsRestoredExactly()
    {
        PlayerUtils.Save();
        var savedTime = _farm.GameData.world!.savedTime;
        Assert.Equal(DateTimeKind.Local, savedTime.Kind);
        Assert.Equal(savedTime, SavedGame.ReadWorld()!.savedTime);
        Assert.Equal(_farm.Host.Now.UtcDateTime, savedTime.ToUniversalTime());
    }

    /// <summary>Restarts with a single stored record, under the keys that the game uses.</summary>
    private void RestartWithRecord(string flag, string key, string record)
    {
        var storage = GameServices.GetDB();
        storage.DeleteAll();
        storage.SetBool(flag, true, flush: false);
        storage.SetString(key, record, flush: true);
        _farm.RestartAfterCrash();
    }
}
