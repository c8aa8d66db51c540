namespace Vrelworks.Orchado;

/// <summary>What a tile looks like.</summary>
public class TileViewController : ViewController
{
    public void UpdateVisual()
    {
    }
}
