namespace Quenza.Qdk.Services.Common;

/// <summary>Which of the publisher's servers are spoken to.</summary>
public enum QuenzaServicesEnvironment
{
    Production = 0,
    Staging = 1,
    Internal = 2,
    GlobalAccelerator = 3,
}
