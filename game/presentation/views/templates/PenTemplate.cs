using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Builds an animal pen without its animals.</summary>
internal static class PenTemplate
{
    /// <summary>
    /// The distance from the centre of an animal pen down to its lower edge, in world units. This edge stays in place while an animation
    /// stretches the pen.
    /// </summary>
    private const float LowerEdgeOffset = 1.9f;

    /// <summary>The indexes of the animals in the pen from back to front, so that nearer animals cover those behind them.</summary>
    private static readonly int[] BackToFront = [2, 1, 0, 4, 3];

    public static SceneObject Build()
    {
        var pen = new AnimalViewController { animalTransforms = new SceneObject[BackToFront.Length] };
        var animals = WorldObject.Empty("animals").StoreIn(out pen.animalContainer);
        foreach (var position in BackToFront)
        {
            animals.Children(WorldObject.Empty($"place {position}").StoreIn(out pen.animalTransforms[position]));
        }

        return WorldObject.Empty("Animal").With(pen).Children(
            WorldObject.Empty("body").At(0, -LowerEdgeOffset).With<SquashAnimation>().StoreIn(out pen.body).Children(
                WorldObject.Empty("middle").At(0, LowerEdgeOffset).Children(
                    WorldObject.Sprite("animals/cow-pen").StoreIn(out pen.fenceBase),
                    animals,
                    WorldObject.Sprite("animals/cow-pen-front").StoreIn(out pen.fenceFront),
                    WorldObject.Sprite("buildings/underconstruction").At(0, -1.55f).Hidden().StoreIn(out pen.constructionImage),
                    StatusIndicators.BuildConstruction(out pen.constructionProgressText, out pen.preview, size: 0.4f, height: 0.76f, order: 2)
                        .At(0, -1.2f)
                        .StoreIn(out pen.constructionProgressContainer),
                    StatusIndicators.BuildReadyProduct(out pen.readyProduct, out pen.readyParticle, order: 7)
                        .At(0, 0.65f)
                        .StoreIn(out pen.readyContainer))));
    }
}
