# Every folder of src is one library, with the folders whose headers it includes. Folders of one storey may need each
# other. The app needs them all.
folder(engine)
folder(foundation NEEDS engine)
folder(localisation NEEDS engine foundation)
folder(protocol NEEDS engine foundation challenges chests leagues session)
folder(leagues NEEDS engine foundation chests)
folder(challenges NEEDS engine foundation protocol actions config)
folder(chests NEEDS engine foundation config startup actions lobby localisation protocol sdk engagement minigames pass
  newgame tutorials)
folder(session NEEDS engine foundation protocol rules config actions startup lobby localisation sdk board chests social)
folder(rules NEEDS engine foundation protocol session)
folder(sdk NEEDS engine foundation config protocol startup)
folder(config NEEDS engine foundation rules chests localisation protocol startup)
folder(actions NEEDS engine foundation config startup board lobby rules session challenges sdk)
folder(startup NEEDS engine foundation protocol rules session localisation sdk actions config lobby challenges chests
  engagement leagues minigames pass social store)
folder(lobby NEEDS engine foundation localisation protocol rules actions startup config chests session challenges
  engagement pass store newgame)
folder(newgame NEEDS engine foundation localisation protocol rules session actions startup config lobby board)
folder(board NEEDS engine foundation localisation config rules session actions startup lobby chests sdk protocol)
folder(social NEEDS engine foundation challenges config startup)
folder(store NEEDS engine foundation chests config startup actions lobby localisation protocol engagement)
folder(pass NEEDS engine foundation chests config)
folder(minigames NEEDS engine foundation challenges chests config)
folder(engagement NEEDS engine foundation chests localisation sdk tutorials)
folder(tutorials NEEDS engine foundation)
