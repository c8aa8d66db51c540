namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Which of the events that the SDK logs by itself are not wanted. Names are in lower case. A new one wants all.</summary>
public class AutoCollectedEventsConfig
{
    /// <summary>Names of events; with namespace and dot for semi-structured ones.</summary>
    public HashSet<string> DisabledAutoCollectionDm2Set { get; set; } = [];

    /// <summary>Counters of legacy counts.</summary>
    public HashSet<string> DisabledCountCounterDm1Set { get; set; } = [];

    public bool DisableInstall { get; set; }

    public bool DisableSession { get; set; }

    public bool DisableVisit { get; set; }

    public bool DisableDemographic { get; set; }

    public bool DisableAssociate { get; set; }

    public bool DisableLanguage { get; set; }
}
