namespace Quenza.Qdk.Durezazi.Duvaz;

public partial class QTrackIosAppAdCv
{
    /// <summary>The rough value of a player that an advertising network is told.</summary>
    public enum EIosCoarseValue
    {
        None = 0,
        Low = 1,
        Medium = 2,
        High = 3,
    }
}
