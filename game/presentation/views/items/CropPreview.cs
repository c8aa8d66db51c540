using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays all crops at all levels side by side.</summary>
public sealed class CropPreview : Component
{
    /// <summary>The displayed crops. The key is the crop's ID, an underscore and the level minus 1.</summary>
    public Dictionary<string, SceneObject> crops { get; } = [];

    protected override void OnStart()
    {
        var all = ConfigFactory.Create("").crops;
        var grid = new GridConfigComponent { gridSize = new IntVector2(all["tomato"].maxLevel, all.Count), tileSize = new Vector2(2, 4) };
        foreach (var (row, crop) in all.Values.Index())
        {
            for (var level = 0; level < crop.maxLevel; level++)
            {
                var shown = Templates.Instantiate("Crop", Object);
                shown.Position = GridUtils.GetWorldGridPosition(grid, new IntVector2(level, row));
                var view = shown.Get<CropViewController>()!;
                view.visual.Sprite = CropVisualFactory.Instance.GetCropImage(crop.id, level + 1, false);
                view.Enabled = false;
                crops.Add($"{crop.id}_{level}", shown);
            }
        }
    }
}
