namespace Vrelworks.Orchado;

/// <summary>What a decoration looks like.</summary>
public class DecorationViewController : ViewController
{
    public void UpdateVisual()
    {
    }
}
