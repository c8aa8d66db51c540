using System.Text.Json;

namespace Backend;

/// <summary>
/// A service that simulates a third party, such as a mailbox, a web page or a social network. It accepts all requests, without an app ID or a session.
/// </summary>
internal abstract class PracticeService(World world) : Service(world)
{
    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Answer Refuse(Refusal refusal) => Answer.Text(refusal.Message, refusal.Status);

    public override string? OwnerOf(Request request) => null;
}
