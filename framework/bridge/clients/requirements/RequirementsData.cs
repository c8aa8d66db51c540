namespace Vrelworks.Framework.Services.Qdk;

/// <summary>What a request to the publisher can need.</summary>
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

/// <summary>What has been gathered for a request, or why it cannot be made.</summary>
public sealed class RequirementsData
{
    public string? QAppId { get; set; }

    public string? Qid { get; set; }

    public VJwtToken? VJwtToken { get; set; }

    public QJwtToken? QJwtToken { get; set; }

    public string? ErrorMessage { get; set; }

    /// <summary>Tells of tokens only whether they are there.</summary>
    public override string ToString() =>
        $"{nameof(RequirementsData)}(QAppId={QAppId}, Qid={Qid}, VJwtToken={VJwtToken != null}, QJwtToken={QJwtToken != null}, ErrorMessage={ErrorMessage})";
}
