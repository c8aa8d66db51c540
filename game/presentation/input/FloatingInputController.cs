using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Catches a flying seed.</summary>
public sealed class FloatingInputController : IInputController
{
    /// <summary>World units in a second.</summary>
    private const float Speed = 30;
    private const float RefusalSeconds = 0.5f;
    private const float RefusalWay = 0.5f;

    public void OnFingerDown(Finger finger) => ActivateFlyingSeed(InputUtils.GetFloatingObject(finger));

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger)
    {
    }

    /// <summary>Lets a seed fly to a free tile and grow there into something unknown; without a free tile it says so and flies on.</summary>
    public void ActivateFlyingSeed(Entity? flyingSeedE)
    {
        var pool = Pools.sharedInstance.game!;
        if (flyingSeedE == null || !Lessons.IsDone(Lessons.Delivery) || pool.gridEntity is not { } board)
        {
            return;
        }

        if (!GridUtils.HasEmptyTile(board))
        {
            Refuse(flyingSeedE.view.controller.sceneObject);
            return;
        }

        var cell = GridUtils.GetRandomEmptyTileFrom(board);
        var crop = CropUtils.CreateUnidentifiedCropEntity(pool, cell, CropUtils.CreateUnidentifiedCropData(1), false);
        SessionUtils.IncreaseLeavesCaught();
        flyingSeedE.RemoveFlyingSeed();
        FlyTo(flyingSeedE, GridUtils.GetWorldGridPosition(board.gridConfig, cell), () =>
        {
            if (flyingSeedE.IsEnabled)
            {
                flyingSeedE.isDestroy = true;
            }

            Reveal(crop);
        });
    }

    private static void Refuse(SceneObject seed)
    {
        // The seed itself goes on falling, so its picture shakes.
        var picture = seed.GetInChildren<SpriteRenderer>()!.Object;
        if (Tweens.IsTweening(picture))
        {
            return;
        }

        Tweens.Value(1, 0, RefusalSeconds, rest => picture.LocalPosition = new Vector3(RefusalWay * rest * MathF.Sin(rest * 4 * MathF.Tau), 0, 0), picture);
        FloatingTextManager.SayOver(seed.Position, "No free field!");
    }

    private static void FlyTo(Entity seed, Vector3 target, Action arrived)
    {
        var view = seed.view.controller.sceneObject;
        var start = view.Position;
        var path = AnimationUtils.CreateBezierPath(start, target, GameRandom.Range(0, 2));
        Tweens.Cancel(view);
        Tweens.Start(view, Vector3.Distance(start, target) / Speed, null, (part, _) => view.Position = path.At(part))
            .WithEase(Ease.OutQuad)
            .OnComplete(arrived);
    }

    private static void Reveal(Entity crop)
    {
        if (crop.IsEnabled && crop.hasUnidentifiedCrop && crop.hasView)
        {
            crop.unidentifiedCrop.isVisible = true;
            crop.ViewAs<UnidentifiedCropViewController>()?.UpdateVisual();
        }
    }
}
