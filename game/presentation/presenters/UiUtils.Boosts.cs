namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static void UpdateHarvestAccelerate()
    {
    }

    public static void UpdateSeedBoost()
    {
    }
}
