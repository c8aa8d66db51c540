namespace Vrelworks.Orchado;

/// <summary>What the land under the board looks like.</summary>
public class GridViewController : ViewController
{
    public void UnlockGrid()
    {
    }
}
