namespace Quenza.Qdk.Services.Pallix;

/// <summary>Whose experiments are asked for: those that players see, or those that are being tried.</summary>
public enum PallixEnvironment
{
    Production = 0,
    Staging = 1,
    Development = 2,
}
