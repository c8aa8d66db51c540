using System.Numerics;
using Nexo;

namespace Game;

/// <summary>What the program shows first: a small field in the water whose plants can be picked up, and a cow that comes to where one touches.</summary>
public static class FirstScene
{
    private const float TileSize = 2.1f;

    private static readonly string[] Plants =
    [
        "tomato-1", "tomato-2", "tomato-4",
        "wheat-2", "carrot-2", "wheat-2",
    ];

    public static void Build()
    {
        BuildWater();
        Show("world/island", Vector2.Zero, 0).Get<SpriteRenderer>()!.Size = new Vector2(10, 13);
        for (var i = 0; i < Plants.Length; i++)
        {
            var place = new Vector2(((i % 3) - 1) * TileSize, (1 - (i / 3)) * TileSize);
            Show("world/tile", place, 1);
            Show($"crops/{Plants[i]}", place, 2).Add<Plant>();
        }

        Show("animals/cow-2", new Vector2(0, -4), 3).Add<Cow>();
    }

    /// <summary>Waves drift over the whole window, also beside the view.</summary>
    private static void BuildWater()
    {
        var water = SceneObject.Create("water");
        water.Layer = Drawing.SurroundLayer;
        water.Add(new DriftingPattern { Sprite = Resources.Sprite("world/wave") });
    }

    private static SceneObject Show(string picture, Vector2 place, int order)
    {
        var shown = SceneObject.Create(picture);
        shown.LocalPosition = new Vector3(place, 0);
        shown.Add(new SpriteRenderer { Sprite = Resources.Sprite(picture), SortingOrder = order });
        return shown;
    }

    /// <summary>Follows the finger that picks it up, and returns to its tile.</summary>
    private sealed class Plant : Component
    {
        private Vector3 _home;
        private Finger? _finger;

        protected override void OnCreated()
        {
            _home = Object.Position;
            Touch.FingerDown += PickUp;
            Touch.FingerHeld += Follow;
            Touch.FingerUp += Drop;
        }

        protected override void OnDestroyed()
        {
            Touch.FingerDown -= PickUp;
            Touch.FingerHeld -= Follow;
            Touch.FingerUp -= Drop;
        }

        private void PickUp(Finger finger)
        {
            var way = Camera.Main.ScreenToWorld(finger.Position) - new Vector2(_home.X, _home.Y);
            if (MathF.Max(MathF.Abs(way.X), MathF.Abs(way.Y)) < TileSize / 2)
            {
                _finger = finger;
            }
        }

        private void Follow(Finger finger)
        {
            if (finger == _finger)
            {
                Object.Position = new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0);
            }
        }

        private void Drop(Finger finger)
        {
            if (finger == _finger)
            {
                _finger = null;
                Tweens.MoveTo(Object, _home, 0.2f).Eased(Ease.OutBack);
            }
        }
    }

    /// <summary>Walks to where the ground is touched, and looks where it goes.</summary>
    private sealed class Cow : Component
    {
        private const float Speed = 3;

        protected override void OnCreated() => Touch.FingerUp += GoTo;

        protected override void OnDestroyed() => Touch.FingerUp -= GoTo;

        private void GoTo(Finger finger)
        {
            var target = new Vector3(Camera.Main.ScreenToWorld(finger.Position), 0);
            var way = target - Object.Position;
            Object.LocalScale = new Vector3(way.X > 0 ? -1 : 1, 1, 1);
            Tweens.Cancel(Object);
            Tweens.MoveTo(Object, target, way.Length() / Speed);
        }
    }
}
