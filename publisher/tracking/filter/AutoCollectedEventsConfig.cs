namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Specifies which automatically collected events are disabled. By default, all are enabled.</summary>
/// <remarks>All names are in lower case.</remarks>
public class AutoCollectedEventsConfig
{
    /// <summary>
    /// The names of disabled events. If an event is <see cref="EventStructureType.SemiStructured"/>, its name is preceded by its namespace
    /// and a dot.
    /// </summary>
    public HashSet<string> DisabledAutoCollectionDm2Set { get; set; } = [];

    /// <summary>The names of disabled counters. Automatically collected "count" track calls for these counters are not sent.</summary>
    public HashSet<string> DisabledCountCounterDm1Set { get; set; } = [];

    public bool DisableInstall { get; set; }

    public bool DisableSession { get; set; }

    public bool DisableVisit { get; set; }

    public bool DisableDemographic { get; set; }

    public bool DisableAssociate { get; set; }

    public bool DisableLanguage { get; set; }
}
