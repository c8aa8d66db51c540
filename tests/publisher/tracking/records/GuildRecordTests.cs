using Quenza.Qdk.Durezazi.Duvaz;
using Xunit;

namespace Publisher.Tests.Tracking.Records;

/// <remarks>Most values are the positions of their properties: "a" or 1 for the first, "b" or 2 for the second.</remarks>
public class GuildRecordTests : RecordTestBase
{
    [Fact]
    public void EachGuildActionHasItsOwnEvent() => AssertEvents(
        [
            (new QTrackGuildsCreateGuild { GuildInviteStatus = QTrackGuildsCreateGuild.EGuildInviteStatus.Closed },
                """count.guilds_create_guild 1.0.0 {"clientDeviceTs":9,"genus":"closed","kingdom":"create_guild"}"""),
            (new QTrackGuildsDeleteGuild(), """count.guilds_delete_guild 1.0.0 {"clientDeviceTs":9,"kingdom":"delete_guild"}"""),
            (new QTrackGuildsComplianceDeleteGuild { GuildInviteStatus = QTrackGuildsComplianceDeleteGuild.EGuildInviteStatus.Closed },
                """count.guilds_compliance_delete_guild 1.0.0 {"clientDeviceTs":9,"genus":"closed","kingdom":"compliance_delete_guild"}"""),
            (new QTrackGuildsInvitePlayer { TargetPlayer = 1 },
                """count.guilds_invite_player 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"invite_player"}"""),
            (new QTrackGuildsCancelInvitePlayer { TargetPlayer = 1 },
                """count.guilds_cancel_invite_player 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"cancel_invite_player"}"""),
            (new QTrackGuildsAcceptInvite { MemberCount = 1 },
                """count.guilds_accept_invite 1.0.0 {"clientDeviceTs":9,"genus":"1","kingdom":"accept_invite"}"""),
            (new QTrackGuildsDeclineInvite(), """count.guilds_decline_invite 1.0.0 {"clientDeviceTs":9,"kingdom":"decline_invite"}"""),
            (new QTrackGuildsRequestToJoin(), """count.guilds_request_to_join 1.0.0 {"clientDeviceTs":9,"kingdom":"request_to_join"}"""),
            (new QTrackGuildsCancelRequestToJoin(),
                """count.guilds_cancel_request_to_join 1.0.0 {"clientDeviceTs":9,"kingdom":"cancel_request_to_join"}"""),
            (new QTrackGuildsComplianceCancelRequestToJoin { TargetPlayer = 1 },
                """
                count.guilds_compliance_cancel_request_to_join 1.0.0 {"clientDeviceTs":9,"family":"1",
                "kingdom":"compliance_cancel_request_to_join"}
                """),
            (new QTrackGuildsAcceptRequest { MemberCount = 1, TargetPlayer = 2 },
                """count.guilds_accept_request 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"1","kingdom":"accept_request"}"""),
            (new QTrackGuildsDeclineRequest { TargetPlayer = 1 },
                """count.guilds_decline_request 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"decline_request"}"""),
            (new QTrackGuildsJoin { MemberCount = 1 }, """count.guilds_join 1.0.0 {"clientDeviceTs":9,"genus":"1","kingdom":"join"}"""),
            (new QTrackGuildsAddMember { MemberCount = 1, TargetPlayer = 2 },
                """count.guilds_add_member 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"1","kingdom":"add_member"}"""),
            (new QTrackGuildsLeaveGuild { MemberCount = 1 },
                """count.guilds_leave_guild 1.0.0 {"clientDeviceTs":9,"genus":"1","kingdom":"leave_guild"}"""),
            (new QTrackGuildsKickOut { MemberCount = 1, TargetPlayer = 2 },
                """count.guilds_kick_out 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"1","kingdom":"kick_out"}"""),
            (new QTrackGuildsComplianceRemoveMember { TargetPlayer = 1 },
                """count.guilds_compliance_remove_member 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"compliance_remove_member"}"""),
            (new QTrackGuildsAddRole { RoleAdded = "a", TargetPlayer = 2 },
                """count.guilds_add_role 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"a","kingdom":"add_role"}"""),
            (new QTrackGuildsRemoveRole { RoleRemoved = "a", TargetPlayer = 2 },
                """count.guilds_remove_role 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"a","kingdom":"remove_role"}"""),
            (new QTrackGuildsPlayerPruneDemote { RoleRemoved = "a", TargetPlayer = 2 },
                """count.guilds_player_prune_demote 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"a","kingdom":"player_prune_demote"}"""),
            (new QTrackGuildsPlayerPruneRemove { MemberCount = 1, TargetPlayer = 2 },
                """count.guilds_player_prune_remove 1.0.0 {"clientDeviceTs":9,"family":"2","genus":"1","kingdom":"player_prune_remove"}"""),
            (new QTrackGuildsGuildPlayerBan { TargetPlayer = 1 },
                """count.guilds_guild_player_ban 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"guild_player_ban"}"""),
            (new QTrackGuildsGuildPlayerUnban { TargetPlayer = 1 },
                """count.guilds_guild_player_unban 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"guild_player_unban"}"""),
            (new QTrackGuildsSystemBan { TargetPlayer = 1 },
                """count.guilds_system_ban 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"system_ban"}"""),
            (new QTrackGuildsSystemUnban { TargetPlayer = 1 },
                """count.guilds_system_unban 1.0.0 {"clientDeviceTs":9,"family":"1","kingdom":"system_unban"}"""),
            (new QTrackGuildsUpdateGuildAttrib { AttributeName = "a", AttributeValue = "b" },
                """
                count.guilds_update_guild_attribute 1.0.0 {"clientDeviceTs":9,"family":"b","genus":"a",
                "kingdom":"update_guild_attribute"}
                """),
            (new QTrackGuildsUpdateGuildCurrency { RollUpStatus = QTrackGuildsUpdateGuildCurrency.ERollUpStatus.Rollup },
                """count.guilds_update_guild_currency 1.0.0 {"class":"rollup","clientDeviceTs":9,"kingdom":"update_guild_currency"}"""),
            (new QTrackGuildsUpdateGuildMeta(),
                """count.guilds_update_guild_meta 1.0.0 {"clientDeviceTs":9,"kingdom":"update_guild_meta"}"""),
            (new QTrackGuildsUpdatePlayerAttrib(),
                """count.guilds_update_player_attribute 1.0.0 {"clientDeviceTs":9,"kingdom":"update_player_attribute"}"""),
            (new QTrackGuildsUpdatePlayerCurrency { RollUpStatus = QTrackGuildsUpdatePlayerCurrency.ERollUpStatus.RollUp },
                """count.guilds_update_player_currency 1.0.0 {"class":"roll_up","clientDeviceTs":9,"kingdom":"update_player_currency"}"""),
            (new QTrackGuildsUpdatePlayerMeta(),
                """count.guilds_update_player_meta 1.0.0 {"clientDeviceTs":9,"kingdom":"update_player_meta"}"""),
            (new QTrackGuildsUpdatePlayerguildAttrib(),
                """count.guilds_update_playerguild_attribute 1.0.0 {"clientDeviceTs":9,"kingdom":"update_playerguild_attribute"}"""),
            (new QTrackGuildsUpdatePlayerguildCurrency { RollUpStatus = QTrackGuildsUpdatePlayerguildCurrency.ERollUpStatus.RollUp },
                """
                count.guilds_update_playerguild_currency 1.0.0 {"class":"roll_up","clientDeviceTs":9,
                "kingdom":"update_playerguild_currency"}
                """),
            (new QTrackGuildsUpdatePlayerguildMeta(),
                """count.guilds_update_playerguild_meta 1.0.0 {"clientDeviceTs":9,"kingdom":"update_playerguild_meta"}"""),
        ]);

    [Fact]
    public void GuildEventsContainTheGuildAndThePlayersRole() => AssertEvents(
    [
        (new QTrackGuildsJoin
        {
            Environment = QTrackGuildEnvironment.Prod2, GuildSource = QTrackGuildSource.Nakama, GuildId = 1, PlayerId = 2,
            ClientDeviceTs = 3, RoleRank = new QTrackGuildsRoleRank(GuildRole.Member, 3),
        },
            """
            count.guilds_join 1.0.0 {"attribute":"prod2","clientDeviceTs":3,"counter":"nakama","kingdom":"join",
            "phylum":"MEMBER:3","playerId":2,"value":1}
            """),
    ]);

    [Fact]
    public void UndefinedGuildEnumValuesAreReplacedByDefaults() => AssertEvents(
    [
        (new QTrackGuildsJoin { Environment = (QTrackGuildEnvironment)7, GuildSource = (QTrackGuildSource)(-1) },
            """count.guilds_join 1.0.0 {"attribute":"dev","clientDeviceTs":9,"counter":"guilds_service","kingdom":"join"}"""),
    ]);

    [Fact]
    public void UnknownEnumTextsAreParsedAsDefaults()
    {
        Assert.Equal(QTrackGuildEnvironment.Stage, QTrackGuildEnumsHelper.ParseGuildEnvironment("stage"));
        Assert.Equal(QTrackGuildEnvironment.Dev, QTrackGuildEnumsHelper.ParseGuildEnvironment("Prod2"));
        Assert.Equal(QTrackGuildSource.Nakama, QTrackGuildEnumsHelper.ParseGuildSource("nakama"));
        Assert.Equal(QTrackGuildSource.GuildsService, QTrackGuildEnumsHelper.ParseGuildSource(null));
    }

    [Fact]
    public void UndefinedGuildRolesBecomeSystemRoles() => Assert.Equal("SYSTEM:-2", new QTrackGuildsRoleRank((GuildRole)9, -2));
}
