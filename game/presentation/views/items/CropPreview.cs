using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays all crops at all levels side by side.</summary>
public sealed class CropPreview : Component
{
    /// <summary>The displayed crops. A key such as "tomato_0" consists of the crop's ID and the level minus 1.</summary>
    public Dictionary<string, SceneObject> crops { get; } = [];

    protected override void OnStart()
    {
        var cropConfigs = ConfigFactory.Create("").crops;
        var gridSize = new IntVector2(cropConfigs["tomato"].maxLevel, cropConfigs.Count);
        var grid = new GridConfigComponent { gridSize = gridSize, tileSize = new Vector2(2, 4) };
        foreach (var (row, config) in cropConfigs.Values.Index())
        {
            for (var levelIndex = 0; levelIndex < config.maxLevel; levelIndex++)
            {
                var crop = Templates.Instantiate("Crop", Object);
                crop.Position = GridUtils.GetWorldGridPosition(grid, new IntVector2(levelIndex, row));
                var view = crop.Get<CropViewController>()!;
                view.visual.Sprite = CropVisualFactory.Instance.GetCropImage(config.id, levelIndex + 1, hasSeedBoost: false);

                // The view has no entity that it could display.
                view.Enabled = false;
                crops.Add($"{config.id}_{levelIndex}", crop);
            }
        }
    }
}
