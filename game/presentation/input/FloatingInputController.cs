/*
 * Turns a touch on a flying seed into a crop on a random empty tile. A finger press passes the
 * touched object to ActivateFlyingSeed, while drags and releases do nothing. With no empty tile,
 * the seed's sprite shakes and a message appears. Otherwise a hidden crop is created at once, and
 * a tween carries the seed to it. The tween's completion callback then marks the seed for
 * destruction and reveals the crop.
 */
using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets the player catch flying seeds.</summary>
public sealed class FloatingInputController : IInputController
{
    /// <summary>The speed of a caught seed in world units per second.</summary>
    private const float FlightSpeed = 30;
    private const float ShakeDuration = 0.5f;
    private const float ShakeDistance = 0.5f;
    private const int ShakeCount = 4;

    public void OnFingerDown(Finger finger) => ActivateFlyingSeed(InputUtils.GetFloatingObject(finger));

    public void OnFingerDrag(Finger finger)
    {
    }

    public void OnFingerUp(Finger finger)
    {
    }

    /// <summary>
    /// Moves a flying seed to a free tile, where it grows into an unidentified crop. If there is no free tile, informs the player, and the
    /// seed continues its flight.
    /// </summary>
    public void ActivateFlyingSeed(Entity? flyingSeedE)
    {
        var pool = Pools.sharedInstance.game!;
        if (flyingSeedE == null || !Lessons.IsDone(Lessons.Delivery) || pool.gridEntity is not { } board)
        {
            return;
        }

        if (!GridUtils.HasEmptyTile(board))
        {
            ShowFarmIsFull(flyingSeedE.view.controller.sceneObject);
            return;
        }

        var cell = GridUtils.GetRandomEmptyTileFrom(board);
        var cropData = CropUtils.CreateUnidentifiedCropData(level: 1);
        var crop = CropUtils.CreateUnidentifiedCropEntity(pool, cell, cropData, isVisible: false);
        SessionUtils.IncreaseLeavesCaught();
        // Only the component goes here; the entity must live on, because its scene object is what
        // flies to the tile.
        flyingSeedE.RemoveFlyingSeed();
        FlyTo(flyingSeedE, GridUtils.GetWorldGridPosition(board.gridConfig, cell), () =>
        {
            if (flyingSeedE.IsEnabled)
            {
                flyingSeedE.isDestroy = true;
            }

            ShowCrop(crop);
        });
    }

    private static void ShowFarmIsFull(SceneObject seed)
    {
        // The flight moves the seed itself, so only its sprite is shaken.
        var sprite = seed.GetInChildren<SpriteRenderer>()!.Object;
        // Further touches during a shake are ignored, so neither the shake nor the message is
        // repeated.
        if (Tweens.IsTweening(sprite))
        {
            return;
        }

        Tweens.Value(1, 0, ShakeDuration, Shake, sprite);
        FloatingTextManager.ShowAbove(seed.Position, "No free field!");

        void Shake(float strength)
        {
            // Strength falls from 1 to 0, giving four swings that fade out and end at the centre.
            // At strength 0.9375, the sine is -1 and the offset about -0.47.
            var offset = ShakeDistance * strength * MathF.Sin(strength * ShakeCount * MathF.Tau);
            sprite.LocalPosition = new Vector3(offset, 0, 0);
        }
    }

    private static void FlyTo(Entity seed, Vector3 target, Action onArrived)
    {
        var seedObject = seed.view.controller.sceneObject;
        var start = seedObject.Position;
        var curveDirection = GameRandom.Range(0, 2);
        var path = AnimationUtils.CreateBezierPath(start, target, curveDirection);
        // Uses the straight distance, not the curve's length: 15 units take 0.5 seconds.
        var duration = Vector3.Distance(start, target) / FlightSpeed;
        // Must precede the new tween, which it would otherwise cancel too.
        Tweens.Cancel(seedObject);
        Tweens.Start(seedObject, duration, null, (progress, _) => seedObject.Position = path.GetPoint(progress))
            .WithEase(Ease.OutQuad)
            .OnComplete(onArrived);
    }

    private static void ShowCrop(Entity crop)
    {
        // The crop may have changed or gone during the flight.
        if (crop.IsEnabled && crop.hasUnidentifiedCrop && crop.hasView)
        {
            crop.unidentifiedCrop.isVisible = true;
            crop.FindView<UnidentifiedCropViewController>()?.UpdateVisual();
        }
    }
}
