using System.Numerics;
using Nexo;

namespace Game;

/// <summary>What the program shows first.</summary>
public static class FirstScene
{
    public static void Build()
    {
        Camera.Main.Background = Color.Parse("#6abcdf");
        Show("Meadow", Vector2.Zero, new Vector2(10.8f, 16), Color.Parse("#a6dd6b"), 0);
        var sun = Show("Sun", new Vector2(0, 2), new Vector2(3, 3), Color.Parse("#fcdb52"), 1);
        Roll(sun, 3);
    }

    private static void Roll(SceneObject sun, float x) =>
        Tweens.MoveX(sun, x, 1.2f).Eased(Ease.InOutQuad).OnComplete(() => Roll(sun, -x));

    private static SceneObject Show(string name, Vector2 position, Vector2 size, Color color, int order)
    {
        var texture = new Texture(8, 8);
        texture.Fill(color);
        var shown = SceneObject.Create(name);
        shown.LocalPosition = new Vector3(position, 0);
        shown.Add(new SpriteRenderer { Sprite = new Sprite(texture, new Rect(0, 0, 1, 1), new Vector2(0.5f)), Size = size, SortingOrder = order });
        return shown;
    }
}
