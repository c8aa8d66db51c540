using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class AnimalTests : IDisposable
{
    private const float Year = 365 * 24 * 3600;
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>The pen makes one product every 10 seconds and holds four products. It is hungry after 60 seconds.</summary>
    [Theory]
    [InlineData(0, 6, 0, 25.5f, 3, 1.5f, 25.5f, true)] // The last 5.5 seconds and the 6 from before complete a third product.
    [InlineData(0, 0, 0, 10, 0, 10, 10, true)] // More time than the interval must pass.
    [InlineData(3, 0, 5, 45, 4, 5, 50, true)] // Products beyond the capacity are lost.
    [InlineData(1, 8, 55, 5.5f, 2, 0, 0, false)] // The last product is completed before the animal gets hungry.
    [InlineData(0, 5, 55, 14.5f, 1, 0, 0, false)] // The second product is almost finished, but the food was used up long before.
    [InlineData(0, 0, 0, Year, 4, 0, 0, false)]
    [InlineData(2, 3, 30, -Year, 2, 3, 30, true)] // A negative time has no effect.
    public void AFedPenProduces(
        int productAmount,
        float productTimer,
        float generalTimer,
        float elapsedSeconds,
        int expectedProductAmount,
        float expectedProductTimer,
        float expectedGeneralTimer,
        bool isStillFed)
    {
        var entity = AddFedPen(productAmount, productTimer, generalTimer);
        var pen = entity.animal.data;

        AnimalUtils.AddTimeForAnimals(entity, elapsedSeconds);

        Assert.Equal(expectedProductAmount, pen.productAmount);
        Assert.Equal(isStillFed, pen.isActive);
        Assert.Equal(expectedProductTimer, pen.productTimer);
        Assert.Equal(expectedGeneralTimer, pen.generalTimer);
    }

    /// <summary>The food lasts exactly until the pen is full. The timers are rounded differently at each frame rate.</summary>
    [Theory]
    [InlineData(59.94f)]
    [InlineData(60)]
    [InlineData(75)]
    [InlineData(240)]
    public void AFeedingFillsThePenAtEveryFrameRate(float framesPerSecond)
    {
        const int ProductCount = 8;
        const int ProductInterval = 48;
        var config = _farm.Config.animals["cow"];
        config.capacity[0] = ProductCount;
        config.productInterval[0] = ProductInterval;
        config.activeInterval[0] = ProductCount * ProductInterval;

        var entity = AddFedPen(productAmount: 0, productTimer: 0, generalTimer: 0);
        var pen = entity.animal.data;
        while (pen.isActive)
        {
            AnimalUtils.AddTimeForAnimals(entity, 1 / framesPerSecond);
        }

        Assert.Equal(ProductCount, pen.productAmount);
    }

    [Fact]
    public void APenCanBeBoughtIfThePlayerHasEnoughGold()
    {
        _farm.Player.softCurrency = 2 * _farm.Config.animals["cow"].purchaseCost;
        Assert.True(AnimalUtils.BuyAnimal("cow"));
        Assert.True(AnimalUtils.BuyAnimal("cow"));
        Assert.False(AnimalUtils.BuyAnimal("cow"));
    }

    /// <summary>The construction takes 100 seconds.</summary>
    [Fact]
    public void ABoughtPenIsHungryAfterItsConstruction()
    {
        AnimalUtils.BuyAnimal("cow");
        var entity = _farm.Pool.GetGroup(GameMatcher.Animal).SingleEntity!;
        var pen = entity.animal.data;
        AnimalUtils.AddTimeForAnimals(entity, seconds: 100);
        Assert.True(pen.isUnderConstruction);

        AnimalUtils.AddTimeForAnimals(entity, seconds: 0.5f);
        Assert.False(pen.isUnderConstruction);
        Assert.False(pen.isActive);
        Assert.Equal(0f, pen.generalTimer);
    }

    [Fact]
    public void FeedingAPenUsesFiveTomatoes()
    {
        var entity = _farm.AddAnimalPen("cow");
        _farm.SetProductAmount("tomato", 7);
        UiUtils.Animal.SetCurrentAnimal(entity);
        AnimalUtils.FeedAnimal();
        Assert.True(entity.animal.data.isActive);
        Assert.Equal(7 - 5, ProductUtils.GetNumberOfProduct("tomato"));
    }

    [Fact]
    public void APenCanBeSoldOnceAndLosesItsProducts()
    {
        var entity = _farm.AddAnimalPen("cow");
        entity.animal.data.productAmount = 3;
        _farm.Player.softCurrency = 0;
        UiUtils.Animal.SetCurrentAnimal(entity);
        AnimalUtils.SellAnimal(entity);
        AnimalUtils.SellAnimal(entity);
        Assert.Equal(_farm.Config.animals["cow"].sellReward[0], _farm.Player.softCurrency);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("milk"));
    }

    [Theory]
    [InlineData(0, 0, 0, true)]
    [InlineData(1, 4, 40, false)] // After another 26 seconds, the feeding ends with the last product.
    [InlineData(4, 3, 40, true)] // No time is added to a full pen.
    public void AVideoFillsAFedPen(int productAmount, float productTimer, float generalTimer, bool isStillFed)
    {
        var entity = AddFedPen(productAmount, productTimer, generalTimer);

        AnimalUtils.AccelerateAnimal(entity);

        Assert.Equal(4, entity.animal.data.productAmount);
        Assert.Equal(isStillFed, entity.animal.data.isActive);
    }

    [Fact]
    public void AVideoAcceleratesConstructionButNotAnIdlePen()
    {
        var penUnderConstruction = _farm.AddAnimalPen();
        var idlePen = _farm.AddAnimalPen("cow", x: 2);
        penUnderConstruction.animal.data.isUnderConstruction = true;
        AnimalUtils.AccelerateAnimal(penUnderConstruction);
        AnimalUtils.AccelerateAnimal(idlePen);

        // A video skips the time in which a pen makes four products.
        Assert.Equal(4 * 10, penUnderConstruction.animal.data.generalTimer);
        Assert.Equal(0, idlePen.animal.data.productAmount);
        Assert.Equal(0f, idlePen.animal.data.generalTimer);
    }

    [Fact]
    public void OnlyFinishedPensOfTheSameKindMerge()
    {
        var pen = _farm.AddAnimalPen("chicken").animal.data;
        Assert.True(AnimalUtils.IsMergeable(pen, _farm.AddAnimalPen("chicken", x: 2).animal.data));
        Assert.False(AnimalUtils.IsMergeable(pen, _farm.AddAnimalPen("cow", y: 2).animal.data));

        // A new pen is under construction.
        Assert.False(AnimalUtils.IsMergeable(pen, AnimalUtils.CreateAnimalData("chicken")));
    }

    [Fact]
    public void AMergedPenKeepsItsProductsAndIsHungryAgain()
    {
        var entity = AddFedPen(productAmount: 3, productTimer: 5, generalTimer: 20, animalId: "chicken");
        var pen = entity.animal.data;

        AnimalUtils.UpgradeAnimal(entity);
        Assert.Equal(2, pen.level);
        Assert.False(pen.isActive);
        Assert.Equal(3, pen.productAmount);
        Assert.Equal(0f, pen.productTimer);
        Assert.Equal(0f, pen.generalTimer);
        Assert.Equal(2, AnimalUtils.GetDiscoveredLevel("chicken"));

        // The products can be collected only once.
        AnimalUtils.CollectProducts(entity);
        AnimalUtils.CollectProducts(entity);
        Assert.Equal(3, ProductUtils.GetNumberOfProduct("egg"));
        Assert.Equal(["cropdiscovered", "chickeng_harvest"], _farm.PlayedEffects);
    }

    private Nexo.Entities.Entity AddFedPen(int productAmount, float productTimer, float generalTimer, string animalId = "cow")
    {
        var entity = _farm.AddAnimalPen(animalId);
        var pen = entity.animal.data;
        pen.isActive = true;
        pen.productAmount = productAmount;
        pen.productTimer = productTimer;
        pen.generalTimer = generalTimer;
        return entity;
    }
}
