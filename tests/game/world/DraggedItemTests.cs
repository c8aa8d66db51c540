using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how items look while they are dragged, moved and merged.</summary>
public sealed class DraggedItemTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DraggedItemTests()
    {
        _farm.BuyAllTiles();
        _farm.Host.Run(0.3);
    }

    public void Dispose() => _farm.Dispose();

    [Theory]
    [InlineData("tomato", 3, "tomato 3")]
    [InlineData("tomato", 1, "")]
    [InlineData("tomato", 4, "")]
    [InlineData("gnome", 0, "")]
    [InlineData("cow", 1, "cow 1")]
    public void OnlyMergeableItemsStayBrightDuringADrag(string id, int level, string bright)
    {
        var unfinished = _farm.AddAnimalPen("cow", x: 0, y: 4);
        unfinished.animal.data.isUnderConstruction = true;
        var otherItems = new Dictionary<string, Entity>
        {
            ["tomato 1"] = _farm.AddCrop("tomato", level: 1, x: 0, y: 0),
            ["tomato 3"] = _farm.AddCrop("tomato", level: 3, x: 1, y: 0),
            ["tomato 4"] = _farm.AddCrop("tomato", level: 4, x: 2, y: 0),
            ["wheat 3"] = _farm.AddCrop("wheat", level: 3, x: 3, y: 0),
            ["gnome"] = _farm.AddDecoration("gnome", x: 4, y: 0),
            ["cow 1"] = _farm.AddAnimalPen("cow", x: 4, y: 4),
            ["cow"] = unfinished,
        };
        var dragged = id switch
        {
            "cow" => _farm.AddAnimalPen(id, 4, 1),
            "gnome" => _farm.AddDecoration(id, 6, 0),
            _ => _farm.AddCrop(id, level, 6, 0),
        };
        _farm.Host.RunFrames();
        var views = otherItems.ToDictionary(static other => other.Key, static other => Watch(other.Value));

        dragged.isSelected = true;
        _farm.Host.RunFrames();
        Assert.Equal(bright, string.Join(',', views.Where(static view => view.Value.IsBright).Select(static view => view.Key)));

        dragged.isSelected = false;
        _farm.Host.RunFrames();
        Assert.All(views.Values, static view => Assert.True(view.IsBright));
    }

    [Fact]
    public void ADraggedItemIsEnlarged()
    {
        var first = _farm[3, 3]!;
        var second = _farm[2, 2]!;
        first.isSelected = true;
        _farm.Host.Run(0.2);
        Assert.Equal(1.2f, first.view.controller.scale.X, 3);

        first.isSelected = false;
        second.isSelected = true;
        _farm.Host.Run(0.2);
        Assert.Equal(1, first.view.controller.scale.X);
        Assert.Equal(1.2f, second.view.controller.scale.X);
    }

    [Theory]
    [InlineData("bakery")]
    [InlineData("cow")]
    public void ABuildingThatIsFinishedDuringADragStaysEnlarged(string id)
    {
        var item = id == "cow" ? _farm.AddAnimalPen(id, 0, 0) : _farm.AddBuilding(id, 0, 0);
        if (item.hasAnimal)
        {
            item.animal.data.isUnderConstruction = true;
        }
        else
        {
            item.building.data.isUnderConstruction = true;
        }

        _farm.Host.Run(99);
        item.isSelected = true;
        _farm.Host.Run(2);
        var view = item.view.controller;
        Assert.False(item.hasAnimal ? item.animal.data.isUnderConstruction : item.building.data.isUnderConstruction);
        Assert.Equal(1.2f, view.scale.X, 3);
        Assert.All(view.sceneObject.GetAllInChildren<SpriteRenderer>(), static part => Assert.Equal(SortingLayers.Foreground, part.SortingLayer));

        item.isSelected = false;
        _farm.Host.Run(0.3);
        Assert.Equal(1, view.scale.X, 3);
    }

    [Fact]
    public void ViewsFollowTheirEntities()
    {
        var item = _farm[3, 3]!;
        item.ReplacePosition(new Vector3(1, 2, 0)).AddScale(new Vector3(3));
        item.AddAngle(new Vector3(0, 0, 45)).AddObjectName("the first tomato");
        _farm.Host.RunFrames();
        var view = item.view.controller;
        Assert.Equal(new Vector3(1, 2, 0), view.position);
        Assert.Equal(new Vector3(3), view.scale);
        Assert.Equal("the first tomato", view.sceneObject.Name);
        Assert.Equal(45, view.sceneObject.LocalAngles.Z, 3);
    }

    [Fact]
    public void AParticleEffectIsDestroyedAtItsEnd()
    {
        var effect = _farm.Pool.CreateEntity().AddPosition(Vector3.Zero).AddPrefab("Merge");
        _farm.Host.RunFrames();
        effect.view.controller.sceneObject.GetOrAdd<ParticleSystem>().Duration = 1.5f;
        effect.isParticle = true;
        _farm.Host.Run(1.4);
        Assert.True(effect.IsEnabled);

        _farm.Host.Run(0.2);
        Assert.False(effect.IsEnabled);
    }

    private static WatchedView Watch(Entity item)
    {
        var view = item.view.controller.sceneObject.Add<WatchedView>();
        item.ReplaceView(view);
        return view;
    }

    private sealed class WatchedView : ViewController
    {
        public bool IsBright { get; private set; } = true;

        public override void SetActiveColor(bool value) => IsBright = value;
    }
}
