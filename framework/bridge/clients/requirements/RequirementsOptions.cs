namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The data that a request to the publisher can require.</summary>
[Flags]
public enum RequirementsOptions
{
    None = 0,
    QAppId = 1,
    Qid = 2,
    VJwtToken = 4,
    QJwtToken = 8,
    Default = QAppId | Qid | QJwtToken,
}
