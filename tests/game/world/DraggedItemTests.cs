/*
 * Simulates drags by setting isSelected on entities, without any player input, and reads the
 * result from their views. Views follow their entities only while the host runs, so each change is
 * followed by RunFrames or Run before the view is checked. The brightness test replaces the views
 * with a BrightnessRecorder, which remembers the last value it was given. The two construction
 * tests share DragUntilConstructionEnds and AssertIsDragged, which must be called in this order.
 */
using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests how items look while they are dragged, moved and merged.</summary>
public sealed class DraggedItemTests : IDisposable
{
    /// <summary>
    /// The scale that a selected item reaches within 0.2 seconds. Its normal scale is 1.
    /// </summary>
    private const float DraggedScale = 1.2f;
    private readonly RunningFarm _farm = new();

    public DraggedItemTests()
    {
        // The tests place items far outside the nine tiles that a new farm owns.
        _farm.BuyAllTiles();
        _farm.Host.Run(0.3);
    }

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// Items merge only with finished items of the same kind and level. Seeds and items of the highest level cannot merge at all.
    /// </summary>
    [Theory]
    [InlineData("tomato", 3, "tomato 3")]
    [InlineData("tomato", 1, "")]
    [InlineData("tomato", 4, "")]
    [InlineData("gnome", 0, "")]
    [InlineData("cow", 1, "cow 1")]
    public void OnlyMergeableItemsStayBrightDuringADrag(string draggedId, int draggedLevel, string expectedBrightItems)
    {
        var unfinishedPen = _farm.AddAnimalPen("cow", x: 0, y: 4);
        // This pen differs from "cow 1" only in this flag, so the case with the cow shows that the
        // flag alone prevents a merge.
        unfinishedPen.animal.data.isUnderConstruction = true;
        var otherItems = new Dictionary<string, Entity>
        {
            ["tomato 1"] = _farm.AddCrop("tomato", level: 1, x: 0, y: 0),
            ["tomato 3"] = _farm.AddCrop("tomato", level: 3, x: 1, y: 0),
            ["tomato 4"] = _farm.AddCrop("tomato", level: 4, x: 2, y: 0),
            ["wheat 3"] = _farm.AddCrop("wheat", level: 3, x: 3, y: 0),
            ["gnome"] = _farm.AddDecoration("gnome", x: 4, y: 0),
            ["cow 1"] = _farm.AddAnimalPen("cow", x: 4, y: 4),
            ["unfinished cow 1"] = unfinishedPen,
        };
        // The dragged item is not among the other items, so its own brightness is not checked.
        var draggedItem = draggedId switch
        {
            "cow" => _farm.AddAnimalPen(draggedId, x: 4, y: 1, draggedLevel),
            "gnome" => _farm.AddDecoration(draggedId, x: 6, y: 0),
            _ => _farm.AddCrop(draggedId, draggedLevel, x: 6, y: 0),
        };
        // The entities need their views before these can be replaced by recorders.
        _farm.Host.RunFrames();
        var views = otherItems.ToDictionary(static entry => entry.Key, static entry => ReplaceViewWithRecorder(entry.Value));

        draggedItem.isSelected = true;
        _farm.Host.RunFrames();
        var brightItems = views.Where(static entry => entry.Value.IsBright).Select(static entry => entry.Key);
        Assert.Equal(expectedBrightItems, string.Join(',', brightItems));

        draggedItem.isSelected = false;
        _farm.Host.RunFrames();
        Assert.All(views.Values, static view => Assert.True(view.IsBright));
    }

    [Fact]
    public void ADraggedItemIsEnlarged()
    {
        var firstItem = _farm[3, 3]!;
        var secondItem = _farm[2, 2]!;
        firstItem.isSelected = true;
        _farm.Host.Run(0.2);
        Assert.Equal(DraggedScale, firstItem.view.controller.scale.X, 3);

        // Both changes happen before the next frame, so one item shrinks while the other grows.
        // Neither animation may stop the other.
        firstItem.isSelected = false;
        secondItem.isSelected = true;
        _farm.Host.Run(0.2);
        Assert.Equal(1, firstItem.view.controller.scale.X);
        Assert.Equal(DraggedScale, secondItem.view.controller.scale.X);
    }

    [Fact]
    public void ABuildingThatIsFinishedDuringADragStaysEnlarged()
    {
        var bakery = _farm.AddBuilding("bakery", x: 0, y: 0);
        bakery.building.data.isUnderConstruction = true;
        DragUntilConstructionEnds(bakery);
        Assert.False(bakery.building.data.isUnderConstruction);
        AssertIsDragged(bakery);
    }

    [Fact]
    public void APenThatIsFinishedDuringADragStaysEnlarged()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        pen.animal.data.isUnderConstruction = true;
        DragUntilConstructionEnds(pen);
        Assert.False(pen.animal.data.isUnderConstruction);
        AssertIsDragged(pen);
    }

    [Fact]
    public void ViewsFollowTheirEntities()
    {
        var tomato = _farm[3, 3]!;
        tomato.ReplacePosition(new Vector3(1, 2, 0));
        tomato.AddScale(new Vector3(3));
        tomato.AddAngle(new Vector3(0, 0, 45));
        tomato.AddObjectName("the first tomato");
        _farm.Host.RunFrames();
        var view = tomato.view.controller;
        Assert.Equal(new Vector3(1, 2, 0), view.position);
        Assert.Equal(new Vector3(3), view.scale);
        // The angle is compared with three decimals, because converting a rotation can cause
        // rounding errors.
        Assert.Equal(45, view.sceneObject.LocalAngles.Z, 3);
        Assert.Equal("the first tomato", view.sceneObject.Name);
    }

    [Fact]
    public void AParticleEffectIsDestroyedAtItsEnd()
    {
        var effect = _farm.Pool.CreateEntity().AddPosition(Vector3.Zero).AddPrefab("Merge");
        _farm.Host.RunFrames();
        // The duration is set before the entity is marked as a particle effect, so that its end is
        // determined by the 1.5 seconds. The effect still exists after 1.4 seconds and is gone
        // after 1.6.
        effect.view.controller.sceneObject.GetOrAdd<ParticleSystem>().Duration = 1.5f;
        effect.isParticle = true;
        _farm.Host.Run(1.4);
        Assert.True(effect.IsEnabled);

        _farm.Host.Run(0.2);
        Assert.False(effect.IsEnabled);
    }

    /// <summary>Drags an item whose construction ends after 100 seconds, beginning shortly before that time.</summary>
    private void DragUntilConstructionEnds(Entity item)
    {
        // The item must have been added just before this call. It is selected after 99 seconds and
        // checked after 101, so the construction ends about one second into the drag.
        _farm.Host.Run(99);
        item.isSelected = true;
        _farm.Host.Run(2);
    }

    /// <summary>Asserts that an item is shown in the player's hand, and has its normal size again after the drag.</summary>
    private void AssertIsDragged(Entity item)
    {
        // The view is fetched only now, after the end of the construction, so this is the one that
        // the finished item uses.
        var view = item.view.controller;
        Assert.Equal(DraggedScale, view.scale.X, 3);
        Assert.All(
            view.sceneObject.GetAllInChildren<SpriteRenderer>(),
            static sprite => Assert.Equal(SortingLayers.Foreground, sprite.SortingLayer));

        item.isSelected = false;
        _farm.Host.Run(0.3);
        Assert.Equal(1, view.scale.X, 3);
    }

    /// <summary>
    /// The item must already have a view, as the recorder is added to the same scene object.
    /// </summary>
    private static BrightnessRecorder ReplaceViewWithRecorder(Entity item)
    {
        var recorder = item.view.controller.sceneObject.Add<BrightnessRecorder>();
        item.ReplaceView(recorder);
        return recorder;
    }

    private sealed class BrightnessRecorder : ViewController
    {
        /// <summary>
        /// Starts as true, so an item whose colour is never changed counts as bright.
        /// </summary>
        public bool IsBright { get; private set; } = true;

        public override void SetActiveColor(bool value) => IsBright = value;
    }
}
