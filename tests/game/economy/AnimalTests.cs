using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class AnimalTests : IDisposable
{
    private const float Year = 365 * 24 * 3600;
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    // The pen makes one product every 10 seconds, holds four products, and is fed for 60 seconds.
    [Theory]
    [InlineData(0, 6, 0, 25.5f, 3, 1.5f, 25.5f, true)] // two whole intervals, then 5.5 + 6 makes a third
    [InlineData(0, 0, 0, 10, 0, 10, 10, true)] // exactly the interval is not enough
    [InlineData(3, 0, 5, 45, 4, 5, 50, true)] // what does not fit is lost
    [InlineData(1, 8, 55, 5.5f, 2, 0, 0, false)] // the last product comes before hunger
    [InlineData(0, 0, 0, Year, 4, 0, 0, false)]
    [InlineData(2, 3, 30, -Year, 2, 3, 30, true)] // a clock that was set back
    public void AFedPenProduces(
        int amount, float product, float general, float time, int newAmount, float newProduct, float newGeneral, bool isActive)
    {
        var entity = _farm.AddAnimalPen();
        var pen = entity.animal.data;
        pen.isActive = true;
        pen.productAmount = amount;
        pen.productTimer = product;
        pen.generalTimer = general;

        AnimalUtils.AddTimeForAnimals(entity, time);

        Assert.Equal(newAmount, pen.productAmount);
        Assert.Equal(isActive, pen.isActive);
        Assert.Equal(newProduct, pen.productTimer);
        Assert.Equal(newGeneral, pen.generalTimer);
    }

    [Fact]
    public void APenCanBeBoughtFedAndSold()
    {
        Assert.True(AnimalUtils.BuyAnimal("cow"));
        Assert.True(AnimalUtils.BuyAnimal("cow"));
        Assert.False(AnimalUtils.BuyAnimal("cow"));

        var entity = _farm.Pool.GetGroup(GameMatcher.Animal).Entities[0];
        var pen = entity.animal.data;

        AnimalUtils.AddTimeForAnimals(entity, seconds: 100);
        Assert.True(pen.isUnderConstruction);
        AnimalUtils.AddTimeForAnimals(entity, seconds: 0.5f);
        Assert.False(pen.isUnderConstruction);
        Assert.False(pen.isActive);
        Assert.Equal(0f, pen.generalTimer);

        _farm.SetProductAmount("tomato", 7);
        UiUtils.Animal.SetCurrentAnimal(entity);
        AnimalUtils.FeedAnimal();
        Assert.True(pen.isActive);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("tomato"));

        pen.productAmount = 3;
        AnimalUtils.SellAnimal(entity);
        AnimalUtils.SellAnimal(entity);
        Assert.Equal(25, _farm.Player.softCurrency);
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("milk"));
    }

    [Theory]
    [InlineData(0, 0, 0, true)]
    [InlineData(1, 4, 40, false)] // 26 seconds more: the feeding ends with the last product
    [InlineData(4, 3, 40, true)]
    public void AVideoFillsAFedPen(int amount, float productTimer, float generalTimer, bool isActive)
    {
        var entity = _farm.AddAnimalPen();
        var pen = entity.animal.data;
        pen.isActive = true;
        pen.productAmount = amount;
        pen.productTimer = productTimer;
        pen.generalTimer = generalTimer;

        AnimalUtils.AccelerateAnimal(entity);

        Assert.Equal(4, pen.productAmount);
        Assert.Equal(isActive, pen.isActive);
    }

    [Fact]
    public void AVideoAcceleratesConstructionButNotAnIdlePen()
    {
        var built = _farm.AddAnimalPen();
        var idle = _farm.AddAnimalPen("cow", 2);
        built.animal.data.isUnderConstruction = true;
        AnimalUtils.AccelerateAnimal(built);
        AnimalUtils.AccelerateAnimal(idle);
        Assert.Equal(40, built.animal.data.generalTimer);
        Assert.Equal(0, idle.animal.data.productAmount);
        Assert.Equal(0f, idle.animal.data.generalTimer);
    }

    [Fact]
    public void AMergedPenKeepsItsProductsAndIsHungryAgain()
    {
        var entity = _farm.AddAnimalPen("chicken");
        var pen = entity.animal.data;
        pen.isActive = true;
        pen.productAmount = 3;
        pen.productTimer = 5;
        pen.generalTimer = 20;
        Assert.True(AnimalUtils.IsMergeable(pen, _farm.AddAnimalPen("chicken", 2).animal.data));
        Assert.False(AnimalUtils.IsMergeable(pen, _farm.AddAnimalPen("cow", 0, 2).animal.data));
        Assert.False(AnimalUtils.IsMergeable(pen, AnimalUtils.CreateAnimalData("chicken")));

        AnimalUtils.UpgradeAnimal(entity);
        Assert.Equal(2, pen.level);
        Assert.False(pen.isActive);
        Assert.Equal(3, pen.productAmount);
        Assert.Equal(0f, pen.productTimer);
        Assert.Equal(0f, pen.generalTimer);
        Assert.Equal(2, AnimalUtils.GetDiscoveredLevel("chicken"));

        AnimalUtils.CollectProducts(entity);
        AnimalUtils.CollectProducts(entity);
        Assert.Equal(3, ProductUtils.GetNumberOfProduct("egg"));
        Assert.Equal(["cropdiscovered", "chickeng_harvest"], _farm.PlayedEffects);
    }
}
