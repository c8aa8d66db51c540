namespace Backend;

/// <summary>
/// Issues tokens for the invented people of the simulated social networks. There is one network for each type of login, such as "FB".
/// </summary>
internal sealed class PeopleService : SimulatorService
{
    public PeopleService(BackendState state)
        : base(state)
    {
        var people = new People(state);
        AddOperation("GET", "", static _ => Response.Json(People.All.Select(static person => new { id = person.Id, name = person.Name })));
        AddOperation("POST", "{network}/{person}/tokens", request =>
        {
            var person = People.Get(request["person"]);
            var permissions = request.GetQueryParameter("permissions")?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];
            var nonce = request.GetQueryParameter("nonce");
            var (token, expires) = people.IssueToken(request["network"], person, permissions, nonce);
            var profile = new { name = person.Name, firstName = person.FirstName, lastName = person.LastName, email = person.Email };
            return Response.Json(new { token, expires, nonce, profile });
        });
    }
}
