/*
 * Runs the checks for the game's data on the configuration of a simulated game, first as shipped
 * and then with one entry broken at a time. Each row of InvalidData pairs the start of an error
 * message with a change that must cause it, and ConfigErrors collects the messages after that
 * change. Other tests compare the IDs and level counts of the configuration with the images in the
 * visual factories, so that new data without matching images is noticed. A new game is created for
 * each test and each row, and disposed of afterwards.
 */
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Data;

/// <summary>Tests the shipped data files, and the error messages for invalid ones.</summary>
public sealed class ShippedDataTests : IDisposable
{
    /// <summary>
    /// The tutorial is needed because ConfigErrors and several rows of InvalidData use the list of
    /// lessons without checking it for null.
    /// </summary>
    private readonly HeadlessGame _game = new(hasTutorial: true);

    /// <summary>
    /// Each text is only the beginning of a message, so some stop before a number that depends on
    /// other data. Levels in messages count from 1 but arrays from 0: copying yield[1] to yield[2]
    /// makes level 3 yield as much as level 2. Some values sit exactly on a limit, such as a
    /// construction time of 384 that must be below 384. Changes made using "with" put a copy into
    /// the dictionary, so the entry has to be assigned again, while array elements are changed in
    /// place.
    /// </summary>
    public static TheoryData<string, Action<ConfigData>> InvalidData => new()
    {
        {
            "crop 'corn': capacity has 2 entries, maxLevel is 11",
            static config => config.crops["corn"] = config.crops["corn"] with { capacity = [0, 2] }
        },
        { "crop 'corn': yield of level 3 is ", static config => config.crops["corn"].yield[2] = config.crops["corn"].yield[1] },
        { "crop 'wheat': yieldInterval of level 2 is 0, but must be above 0", static config => config.crops["wheat"].yieldInterval[1] = 0 },
        { "crop 'corn': level 4 sells for 5000, but must sell for less than ", static config => config.crops["corn"].sellReward[3] = 5000 },
        { "crop: wheat and eggplant are unlocked at the same level 2", static config => config.crops["eggplant"].stockLevel[0] = 2 },
        { "crop 'cucumber': stockLevel must be one number above 20", static config => config.crops["eggplant"].stockLevel[0] = 20 },
        {
            "unidentifiedCrop: the weights for 'corn' contain 'apple', which is not a crop",
            static config => config.unidentifiedCrop.ratiosForHighestUnlocked["corn"]["apple"] = 1
        },
        {
            "unidentifiedCrop: the weights for 'wheat' contain 'corn', which comes after the next crop",
            static config => config.unidentifiedCrop.ratiosForHighestUnlocked["wheat"]["corn"] = 1
        },
        {
            "building 'bakery', recipe 101: outputId must be one product of type 'recipe'",
            static config => config.buildings["bakery"].recipes[0, 0].outputId = ["milk"]
        },
        { "building 'bakery': level 2 sells for 9999", static config => config.buildings["bakery"].sellPrice[1] = 9999 },
        {
            "animal 'cow': animalFeed is 'grass', which is not a crop",
            static config => config.animals["cow"] = config.animals["cow"] with { animalFeed = "grass" }
        },
        {
            "animal 'cow': constructionTime is 384, but must be below 384",
            static config => config.animals["cow"] = config.animals["cow"] with { constructionTime = 384 }
        },
        {
            "animal 'goat': PooledTemplates has no template 'goat1'",
            static config => config.animals["goat"] = config.animals["cow"] with { id = "goat", unlockLevel = 9 }
        },
        {
            "building 'mill': PooledTemplates has no template 'mill'",
            static config => config.buildings["mill"] = config.buildings["bakery"] with { id = "mill" }
        },
        {
            "product 'gold': nothing on the farm produces it",
            static config => config.products["gold"] = new ProductConfigData { id = "gold" }
        },
        { "product 'milk': the entry is missing", static config => config.products.Remove("milk") },
        {
            "product 'wheat': unlockForOrdersAtOrderNumber is 5, but must be above ",
            static config => config.products["wheat"].unlockForOrdersAtOrderNumber = 5
        },
        { "orders: the first order contains ", static config => config.products["tomato"].capacityModifier = 5 },
        { "orders: words contains 'nobody'", static config => config.orders.words!["nobody"] = ["{0} is hungry."] },
        { "orders: the story \"{1} is hungry\" must contain {0}", static config => config.orders.stories.Add("{1} is hungry") },
        { "grid: gridSize must be odd", static config => config.grid.gridSize = new IntVector2(12, 7) },
        { "grid: tierPrices contains 1999999, which is shown as 1.9m", static config => config.grid.tierPrices[8] = 1_999_999 },
        { "dailyChallenge: amountChances of level 1 add up to 0.5", static config => config.dailyChallenges.amountChances[0] = [0.5f] },
        {
            "dailyChallenge: levelWeights of level 4 contains crop levels that boosted seeds skip",
            static config => config.dailyChallenges.levelWeights[3] = [1, 1]
        },
        {
            "tutorial 'Land1': the trigger 'can_by_land' does not exist",
            static config => config.tutorials!.Single(static lesson => lesson.id == "Land1").conditions![0] = "can_by_land"
        },
        {
            "tutorial 'Merge1': the trigger 'after_Harvest' does not exist",
            static config => config.tutorials!.Single(static lesson => lesson.id == "Merge1").conditions![0] = "after_Harvest"
        },
        { "tutorial: 2 lessons have the ID 'Land1'", static config => config.tutorials![^1].id = "Land1" },
        {
            "tutorial 'Storage1': pointAt is 'storage'",
            static config => config.tutorials!.Single(static lesson => lesson.id == "Storage1").pointAt = "storage"
        },
        { "ads: adRules must be sorted from the highest", static config => config.ads.adRules[^1].completedOrdersThreshold = 1 },
    };

    /// <summary>
    /// The checks run again at each access, so a test has to change the configuration before it
    /// reads this property. Lessons are checked by a separate overload.
    /// </summary>
    private IEnumerable<string> ConfigErrors =>
        ConfigCheck.FindErrors(_game.Config).Concat(ConfigCheck.FindErrors(_game.Config.tutorials!));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheShippedDataIsValid() => Assert.Empty(ConfigErrors);

    /// <summary>In a wide window, the lesson highlights an area that would be an error in the data file.</summary>
    [Fact]
    public void TheShippedDataIsValidDuringALesson()
    {
        // The window gets its size before the game runs, so the lesson starts in the wide layout.
        Rendering.SetWindow(1920, 1080);
        // The check must wait until a lesson is running, since the state during a lesson is what
        // it is about. FindErrors gets no configuration here, unlike in ConfigErrors.
        _game.RunUntil(static () => Main.tutorialController!.isRunning);
        Assert.Empty(ConfigCheck.FindErrors());
    }

    /// <summary>Objects without their own image would be shown as the first object of their kind.</summary>
    [Fact]
    public void EveryItemHasItsOwnImages()
    {
        // Unidentified crops and construction sites have images as well.
        var config = _game.Config;
        // Both sides become sorted texts of ID and count, so the order in the data does not
        // matter, but a missing, additional or duplicate entry does. A crop "corn" with 11 levels
        // needs a visual "corn" with exactly 11 trees. Unidentified crops are not part of
        // config.crops and are therefore appended.
        Assert.Equal(
            config.crops.Values.Select(static crop => $"{crop.id} {crop.maxLevel}").Append("unidentified 3").Order(),
            CropVisualFactory.Instance.itemVisuals.Select(static visual => $"{visual.id} {visual.trees.Length}").Order());
        // Products have no levels here, so their IDs are enough.
        Assert.Equal(config.products.Keys.Order(), ProductVisualFactory.Instance.productVisuals.Select(static visual => visual.id).Order());
        Assert.Equal(
            config.decoration.Keys.Order(),
            DecorationVisualFactory.Instance.decorationVisuals.Select(static visual => visual.id).Order());
        // A pen needs one preview image for each level of its animal, so raising maxLevel without
        // adding an image fails here.
        Assert.Equal(
            config.animals.Values.Select(static animal => $"{animal.id} {animal.maxLevel}").Order(),
            AnimalVisualFactory.Instance.penVisuals.Select(static visual => $"{visual.id} {visual.previewSprites.Length}").Order());
        // The visual for construction sites belongs to no building in the configuration, so its
        // single image is appended to the expected list.
        Assert.Equal(
            config.buildings.Values.Select(static building => $"{building.id} {building.maxLevel}").Append("underconstruction 1").Order(),
            BuildingVisualFactory.Instance.buildingVisuals.Select(static visual => $"{visual.id} {visual.previewSprite.Length}").Order());
    }

    [Fact]
    public void TheJuiceryHasImagesOfEachJuice()
    {
        // The recipes form a two-dimensional array, which offers only the untyped enumeration.
        // Cast makes it usable for LINQ and goes through all rows in turn.
        var recipes = _game.Config.buildings["juicery"].recipes.Cast<RecipeData>();
        // The first input of a juicery recipe is taken as the fruit, whose ID must also be the ID
        // of the images. Putting another ingredient first would make the test look for the wrong
        // images.
        var fruits = recipes.Select(static recipe => recipe.inputId[0]).ToArray();
        var juicery = BuildingVisualFactory.Instance.buildingVisuals.First(static visual => visual.id == "juicery");
        // Except leaves the fruits that have no tank image. Images without a recipe are not
        // reported, as the comparison goes one way only.
        Assert.Empty(fruits.Except(juicery.tankSprites.Select(static sprites => sprites.id)));
        Assert.Empty(fruits.Except(juicery.bubbleSprites.Select(static sprites => sprites.id)));
    }

    [Theory]
    [MemberData(nameof(InvalidData))]
    public void AnErrorMessageNamesTheInvalidEntry(string expectedMessage, Action<ConfigData> invalidate)
    {
        // The change affects only the game of this row, because xUnit creates a new instance of
        // the class for each one.
        invalidate(_game.Config);
        // One broken entry may cause several errors, so it is enough that one of them starts with
        // the expected text.
        Assert.Contains(ConfigErrors, fault => fault.StartsWith(expectedMessage, StringComparison.Ordinal));
    }
}
