namespace Quenza.Qdk.Services.Pallix;

/// <summary>The environment of an experiment, which is either live for all players or still being tested.</summary>
public enum PallixEnvironment
{
    Production = 0,
    Staging = 1,
    Development = 2,
}
